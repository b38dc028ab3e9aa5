import type { MenuProduct } from '../../shared/catalog/products';

/** A carton is sold when it has a size and a price, which may be nothing. */
export const hasCarton = ({
  case_size,
  case_price,
}: Pick<MenuProduct, 'case_size' | 'case_price'>): boolean =>
  Number(case_size) > 0 && case_price !== null && case_price !== undefined;
