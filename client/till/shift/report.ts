/** One drawer's working period. Under blind close the server leaves out what the drawer should hold. */
export type Shift = {
  id: string;
  /** Counts within its business day. */
  shift_number: number;
  business_day_id: string | null;
  cashier_name: string;
  opened_at: string;
  closed_at: string | null;
  status: string;
  counted_cash: number | null;
  opening_float?: number;
  variance?: number | null;
};

export type BusinessDay = {
  id: string;
  day_number: number;
  opened_at: string;
  closed_at: string | null;
  status: string;
  carry_over_float?: number | null;
};

/** Cash that was put into a drawer or taken out of it, outside a sale. */
export type CashMovement = {
  id: string;
  type: 'in' | 'out';
  amount: number;
  reason: string;
  created_at: string;
  /** In a day's report. */
  shift_number?: number;
};

type SalesFigures = {
  ordersCount: number;
  grossSales: number;
  tax: number;
  netSales: number;
  discountsTotal: number;
  serviceChargeTotal: number;
  /** In the drawer, and no sale. */
  cashTips: number;
  firstInvoiceAt: string | null;
  lastInvoiceAt: string | null;
};

/** Hidden from a cashier under blind close. */
type DrawerFigures = {
  /** What each way to pay and each channel brought, the largest first. */
  breakdown: { bucket: string; amount: number; count: number }[];
  openingFloat: number;
  cashSales: number;
  cashIn: number;
  cashOut: number;
  cashReturns: number;
  returnsTotal: number;
  expectedCash: number;
  /** Counted less expected; null while nobody has counted. */
  variance: number | null;
  movements: CashMovement[];
};

export type ShiftReport = SalesFigures &
  Partial<DrawerFigures & { expectedOpening: number }> & {
    shift: Shift;
    countedCash: number | null;
  };

export type DayReport = SalesFigures &
  Partial<DrawerFigures & { handoverDrop: number }> & {
    day: BusinessDay;
    shifts: Shift[];
    countedCash: number | null;
    handoverUnknown: boolean;
  };
