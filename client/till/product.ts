import type { MenuProduct } from '../../shared/catalog/products';

export type Product = MenuProduct;

/** A carton is sold when it has a size and a price, which may be nothing. */
export const hasCarton = ({ case_size, case_price }: Product): boolean =>
  Number(case_size) > 0 && case_price !== null && case_price !== undefined;
