import type { LineOption } from '../../shared/orders/lines';

/** An option as it was chosen; one that stands for another product names that product. */
export type CartModifier = LineOption & {
  group_id: string;
  group_name: string;
  /** "choice", "quick", "addon", or the type of a tab. */
  group_type: string;
  option_id: string;
  option_name: string;
  price: number;
};

/** The most that a line's row sets. */
export const MAX_LINE_QUANTITY = 9999;

/** Large · Hot */
export function variantText({ variant }: { variant?: unknown }): string {
  const { size, temperature } = (variant ?? {}) as { size?: string; temperature?: string };
  return [size, temperature].filter(Boolean).join(' · ');
}

export const optionNames = ({ modifiers }: { modifiers?: LineOption[] | null }): string =>
  (modifiers ?? []).map(({ option_name }) => option_name).join('، ');
