import { mapTuple } from '../../../shared/mapTuple';
import type { Lang } from '../../i18n/texts';

export const DIGITS = '1234567890'.split('');

/** Three rows of letters each; the last shares its row with shift and backspace. */
export const LETTERS: Record<Lang, [top: string[], middle: string[], bottom: string[]]> = {
  ar: mapTuple(['ض ص ث ق ف غ ع ه خ ح ج د', 'ش س ي ب ل ا ت ن م ك ط ذ', 'ئ ء ؤ ر لا ى ة و ز ظ أ إ'], row =>
    row.split(' '),
  ),
  en: mapTuple(['qwertyuiop', 'asdfghjkl', 'zxcvbnm'], row => row.split('')),
};

export const COMMA: Record<Lang, string> = { ar: '،', en: ',' };
