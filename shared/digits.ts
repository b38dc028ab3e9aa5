const DIGITS = /[٠-٩۰-۹]/g;

/** Digits of an Arabic keyboard as Western ones; the length stays the same. */
export function westernDigits(text: string): string {
  return text.replace(DIGITS, digit => String(digit.charCodeAt(0) % 16));
}

/** The other way: Western digits as those of an Arabic keyboard. */
export const arabicDigits = (text: string): string =>
  text.replace(/\d/g, digit => '٠١٢٣٤٥٦٧٨٩'.charAt(Number(digit)));
