/** Where products go that no category was named for. It is never deleted; screens show its name translated. */
export const UNCATEGORIZED = 'Uncategorized';
