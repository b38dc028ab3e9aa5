/** What the figures of one column need so that their points stand under each other. */
export type FigureColumn = {
  /** Characters of the longest one, with the decimals of the finest. */
  width: number;
  /** The most digits behind a point. */
  decimals: number;
};

const decimalsOf = (text: string): number => /\.(\d+)$/.exec(text)?.[1]?.length ?? 0;

/** The decimals that a figure leaves out, which keep their room: 9 stands over 46.464 like 9.000. */
export function missingDecimals(text: string, { decimals }: FigureColumn): string {
  const own = decimalsOf(text);
  if (own === decimals || !/\d$/.test(text)) return '';
  return (own === 0 ? '.' : '') + '0'.repeat(decimals - own);
}

export function figureColumnOf(texts: readonly string[]): FigureColumn {
  const column = { width: 0, decimals: texts.reduce((most, text) => Math.max(most, decimalsOf(text)), 0) };
  for (const text of texts) {
    column.width = Math.max(column.width, text.length + missingDecimals(text, column).length);
  }
  return column;
}
