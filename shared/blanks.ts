/** Two blanks look like one, and a line break in a cell like a blank. */
export const tidyBlanks = (text: string): string => text.replace(/\s+/g, ' ').trim();

/** Names that look alike in a list are the same. */
export const nameKey = (name: string): string => tidyBlanks(name).toLowerCase();
