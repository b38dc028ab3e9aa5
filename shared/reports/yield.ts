import type { RunOutput } from '../stock/preps';
import type { OfBranch, Period } from './figures';

export type YieldRun = OfBranch & {
  id: string;
  at: string;
  batches: number;
  /** Its weights were entered by hand. */
  measured: boolean;
  yield_pct: number | null;
  waste_pct: number | null;
  standard_yield_pct: number | null;
  primary_actual: number;
  primary_standard: number;
  unit_cost: number;
  produced_by: string | null;
  outputs: RunOutput[];
  outlier: boolean;
  vs_standard_pp: number | null;
};

export type YieldPrep = {
  prep_id: string;
  prep_name: string;
  runs: number;
  measured_runs: number;
  basis: 'weight' | 'primary' | null;
  avg_yield_pct: number | null;
  standard_yield_pct: number | null;
  avg_waste_pct: number | null;
  input_weight: number;
  usable_weight: number;
  waste_weight: number;
  outlier_runs: number;
  /** The newest first. */
  runs_detail: YieldRun[];
};

export type ProductionWaste = { prep_name: string; name: string; unit: string; qty: number };

/** `GET /api/reports/yield` */
export type YieldReport = Period & {
  outlier_threshold_pp: number;
  totals: Pick<YieldPrep, 'runs' | 'measured_runs' | 'outlier_runs' | 'input_weight' | 'waste_weight'> & {
    unmeasured_runs: number;
    waste_pct: number | null;
  };
  preps: YieldPrep[];
  waste_items: ProductionWaste[];
};
