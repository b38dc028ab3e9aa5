import { readDevice, writeDevice } from '../../app/device/device';
import { type BlockId, isLocked, kindOf, RECEIPT_BLOCK_ORDER, RECEIPT_BLOCKS } from './blocks';

const RECEIPT_BLOCK_SIZES = ['small', 'normal', 'large'] as const;
const RECEIPT_BLOCK_ALIGNS = ['start', 'center', 'end'] as const;

export type ReceiptBlock = {
  id: BlockId;
  visible: boolean;
  size: (typeof RECEIPT_BLOCK_SIZES)[number];
  /** Only texts are aligned. */
  align: (typeof RECEIPT_BLOCK_ALIGNS)[number];
};

/** How one device arranges its receipts. */
export type ReceiptLayout = {
  /** Replaces the classic receipt. */
  enabled: boolean;
  density: 'normal' | 'compact';
  itemStyle: 'detailed' | 'oneLine';
  labels: 'both' | 'ar' | 'en';
  ornaments: boolean;
  /** Every block once, in the order in which they print. */
  blocks: ReceiptBlock[];
};

const defaultReceiptBlock = (id: BlockId): ReceiptBlock => ({
  id,
  visible: true,
  size: 'normal',
  align: kindOf(id) === 'text' ? 'center' : 'start',
});

export const defaultReceiptLayout = (): ReceiptLayout => ({
  enabled: true,
  density: 'normal',
  itemStyle: 'detailed',
  labels: 'both',
  ornaments: true,
  blocks: RECEIPT_BLOCK_ORDER.map(defaultReceiptBlock),
});

type Stored = Partial<Record<keyof ReceiptLayout, unknown>>;

/** Whatever was stored, also by an older or a newer version, becomes a layout that prints. */
export function normalizeReceiptLayout(value: unknown): ReceiptLayout {
  if (typeof value !== 'object' || value === null) return defaultReceiptLayout();
  const { enabled, density, itemStyle, labels, ornaments, blocks } = value as Stored;
  return {
    enabled: enabled === true,
    density: density === 'compact' ? density : 'normal',
    itemStyle: itemStyle === 'oneLine' ? itemStyle : 'detailed',
    labels: labels === 'ar' || labels === 'en' ? labels : 'both',
    ornaments: ornaments !== false,
    blocks: withEveryBlock(Array.isArray(blocks) ? blocks : []),
  };
}

function withEveryBlock(stored: unknown[]): ReceiptBlock[] {
  const blocks: ReceiptBlock[] = [];
  const isThere = (id: unknown) => blocks.some(block => block.id === id);
  for (const block of stored) {
    const { id, visible, size, align } = (block ?? {}) as Partial<ReceiptBlock>;
    if (typeof id !== 'string' || !Object.hasOwn(RECEIPT_BLOCKS, id) || isThere(id)) continue;
    const usual = defaultReceiptBlock(id);
    blocks.push({
      id,
      visible: isLocked(id) || visible !== false,
      size: RECEIPT_BLOCK_SIZES.find(known => known === size) ?? usual.size,
      align: RECEIPT_BLOCK_ALIGNS.find(known => known === align) ?? usual.align,
    });
  }
  RECEIPT_BLOCK_ORDER.forEach((id, place) => {
    if (!isThere(id)) blocks.splice(place, 0, defaultReceiptBlock(id));
  });
  return blocks;
}

const RECEIPT_LAYOUT = 'tavlin_receipt_layout';

/** Read for each receipt, so that a change is on the very next one. null when this device has no design. */
export function loadReceiptLayout(): ReceiptLayout | null {
  const stored = readDevice(RECEIPT_LAYOUT);
  if (stored === null) return null;
  try {
    return normalizeReceiptLayout(JSON.parse(stored));
  } catch {
    return null;
  }
}

/** null goes back to the classic receipt. */
export function saveReceiptLayout(layout: ReceiptLayout | null): void {
  writeDevice(RECEIPT_LAYOUT, layout && JSON.stringify(layout));
  dispatchEvent(new Event('tavlin-receipt-layout-change'));
}
