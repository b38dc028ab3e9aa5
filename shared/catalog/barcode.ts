import { westernDigits } from '../digits';

/** In the digits that a scanner types; spreadsheets hand barcodes over as numbers such as 6221234567890.0. */
export const barcodeIn = (text: string): string => westernDigits(text).replace(/^(\d+)\.0+$/, '$1');
