export const PAGE_START = 'tavlin:page-start';
export const REQUEST = 'tavlin:request';
export const EVENT = 'tavlin:event';
