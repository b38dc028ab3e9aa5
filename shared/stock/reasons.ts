import { isOneOf } from '../oneOf';

/** Why stock left without being sold. Every loss figure reads these and no list of its own. */
export const LOSS_REASONS = [
  'waste',
  'damage',
  'expiry',
  'breakage',
  'loss',
  'receipt_variance',
  'transfer_variance',
] as const;

/** Changes that lose nothing. */
export const NEUTRAL_REASONS = [
  'stocktake',
  'correction',
  'opening',
  'edit',
  'unit_change',
  'merge',
  'supplier_return',
] as const;

/** On old rows; neither a loss nor neutral, so that past loss figures never change. */
const LEGACY_UNCLASSIFIED = ['other'] as const;

const ALL_REASONS = [...LOSS_REASONS, ...NEUTRAL_REASONS, ...LEGACY_UNCLASSIFIED] as const;

export type StockReason = (typeof ALL_REASONS)[number];

/** Those that a person may choose; the other neutral ones come from the work that they name. */
export const DOCUMENT_REASONS = [...LOSS_REASONS, 'correction'] as const;

/**
 * They put the books right, and no goods move with them: of a short delivery, what is missing never came. Every other
 * one tells of goods that came or went.
 */
const CORRECTIONS = [
  'stocktake',
  'correction',
  'opening',
  'edit',
  'merge',
  'receipt_variance',
  'transfer_variance',
] as const;

export const isCorrection = isOneOf(CORRECTIONS);

export const isLossReason = isOneOf(LOSS_REASONS);
export const isDocumentReason = isOneOf(DOCUMENT_REASONS);

/** A misspelt reason never keeps a loss from being recorded. */
export function normalizeLossReason(reason: unknown, fallback: StockReason = 'waste'): StockReason {
  const text = String(reason ?? '').trim();
  return isLossReason(text) || text === 'other' ? text : fallback;
}
