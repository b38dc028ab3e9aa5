/** How a category looks wherever it is shown: its colour, and what is readable on it. */

/** '' for everything that is no colour of the form #rrggbb. */
export function normalizeHexColor(value: unknown): string {
  const color = String(value ?? '')
    .trim()
    .toLowerCase();
  return /^#[0-9a-f]{6}$/.test(color) ? color : '';
}

/** White or black, whichever stands out more. */
export function readableTextColor(value: string): '#ffffff' | '#111111' | 'inherit' {
  const color = normalizeHexColor(value);
  if (!color) return 'inherit';
  const [red, green, blue] = [1, 3, 5].map(at => linear(Number.parseInt(color.slice(at, at + 2), 16) / 255));
  const luminance = 0.2126 * red! + 0.7152 * green! + 0.0722 * blue!;
  return 1.05 / (luminance + 0.05) >= (luminance + 0.05) / 0.05 ? '#ffffff' : '#111111';
}

const linear = (channel: number) =>
  channel <= 0.03928 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;

/** The colour itself, or one that a name always gets. */
export const categoryTileAccent = (color: string, name: string): string =>
  color || `hsl(${hueOf(name)} 50% 55%)`;

const hueOf = (name: string) => [...name].reduce((sum, letter) => sum + letter.charCodeAt(0), 0) % 360;

/** A catalog may hold another text in the place of a picture. */
export const isImageUrl = (value: unknown): value is string =>
  typeof value === 'string' && /^(http|\/|data:image)/.test(value.trim());
