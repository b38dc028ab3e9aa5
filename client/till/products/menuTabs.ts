/** The two tabs that are no categories; they always come first and never move. */
export const ALL = 'All';
export const BEST_SELLERS_KEY = '__best__';

export const isPseudoCategory = (key: string): boolean => key === ALL || key === BEST_SELLERS_KEY;
