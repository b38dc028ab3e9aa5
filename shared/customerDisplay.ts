/** How the screen that faces the customer looks, as it is stored: only what differs from the defaults. */
export type CustomerDisplayLook = {
  tagline?: string;
  welcome?: string;
  welcome_sub?: string;
  thanks?: string;
  thanks_sub?: string;
  /** An emoji, "logo" or "none". */
  welcome_icon?: string;
  marquee?: string[];
  accent?: string;
  show_phone?: false;
  show_ad_pane?: false;
};

/** The longest texts, in UTF-16 code units; `marquee_lines` counts lines. */
export const CUSTOMER_DISPLAY_LIMITS = {
  tagline: 80,
  welcome: 40,
  welcome_sub: 80,
  thanks: 40,
  thanks_sub: 80,
  marquee_lines: 6,
  marquee_line: 80,
  welcome_icon: 16,
} as const;

export const DEFAULT_ACCENT = '#d4af37';
export const DEFAULT_WELCOME_ICON = '🛒';

/** The till's cart as the customer sees it. Without items the till is free. */
export type CustomerDisplaySnapshot = {
  items: {
    name: string;
    quantity: number;
    /** For one unit, options included. */
    price: number;
    /** After the line's own discount. */
    lineTotal: number;
    weighed: boolean;
    unit?: string;
  }[];
  itemCount: number;
  total: number;
  discountAmount: number;
  promoDiscount: number;
  /** What there is to pay, tax included. */
  finalTotal: number;
};

/** Windows of one browser pass the snapshots on here; a message with `hello` asks for the last one. */
export const CUSTOMER_DISPLAY_CHANNEL = 'tavlin-customer-display';
