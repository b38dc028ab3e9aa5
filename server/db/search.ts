/**
 * What a search box asks for, as a pattern: `LOWER(name) LIKE LOWER(?) ESCAPE '\'`. A percent sign that
 * somebody types is looked for, and doesn't match everything.
 */
export const containing = (text: string): string => `%${text.replace(/[\\%_]/g, '\\$&')}%`;
