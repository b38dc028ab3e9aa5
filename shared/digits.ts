const DIGITS = /[٠-٩۰-۹]/g;

/** Digits of an Arabic keyboard as Western ones; the length stays the same. */
export function westernDigits(text: string): string {
  return text.replace(DIGITS, digit => String(digit.charCodeAt(0) % 16));
}
