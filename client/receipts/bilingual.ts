/** "النوع / Type": each part keeps its own direction, and the stroke never begins a line. */
export const bilingual = (first: string, second: string): string => `${first}\u00a0/ \u2068${second}\u2069`;
