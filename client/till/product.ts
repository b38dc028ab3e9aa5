import type { TaxFacts } from '../../shared/money/lines';
import type { PricedProduct } from '../../shared/money/prices';

/** A product as the catalog answers it to the till. */
export type Product = PricedProduct &
  TaxFacts & {
    id: string;
    name: string;
    category: string;
    description?: string | null;
    image?: string | null;
    barcode?: string | null;
    /** Units in one carton, and what the carton costs. */
    case_size?: number | null;
    case_price?: number | null;
    case_barcode?: string | null;
    out_of_stock?: 0 | 1;
  };

/** A carton is sold when it has a size and a price, which may be nothing. */
export const hasCarton = ({ case_size, case_price }: Product): boolean =>
  Number(case_size) > 0 && case_price !== null && case_price !== undefined;
