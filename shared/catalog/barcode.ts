import { westernDigits } from '../digits';

/** Packets print blanks between the digits, sheets put an apostrophe in front, and chats add marks that nobody sees. */
const asScanned = (text: string): string =>
  westernDigits(text)
    .replace(/\p{Cf}/gu, '')
    .replace(/^\s*['‘’]/, '')
    .trim()
    .replace(/(\d)\s+(?=\d)/g, '$1');

/**
 * In the characters that a scanner types, or '' for none, as which people also write zeros, a dash or another sign.
 * Spreadsheets hand barcodes over as numbers such as 6221234567890.0.
 */
export const barcodeIn = (text: string): string =>
  asScanned(text)
    .replace(/^(\d+)\.0+$/, '$1')
    .replace(/^(0+|[^\p{L}\p{N}#]+)$/u, '');

/** A shorter one does nothing when it is scanned; a scale's item may have it. */
export const SHORTEST_SCAN = 3;

/** A maker's barcode has eight digits or more. A count or a price may end in the digits of a shop's own, shorter one. */
export const SHORTEST_OF_MAKERS = 8;

/** A barcode or a part of one, as it is looked for. Of a name such as "1.0" nothing is cut off. */
export const barcodeSought = (text: string): string => asScanned(text) || text;
