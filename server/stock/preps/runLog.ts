import type { ConsumedLine, RunOutput } from '../../../shared/stock/preps';
import { nowIso } from '../../clock';
import type { Transaction } from '../../db/contract';
import { insertRow } from '../../db/row';
import { flagOf } from '../../http/body';
import type { PrepRow } from './preps';
import type { Actuals, Production } from './produceBody';

type RunLog = {
  id: string;
  prep: PrepRow;
  request: Production;
  actuals: Actuals;
  shiftId: string | null;
  consumed: ConsumedLine[];
  outputs: RunOutput[];
  totalCost: number;
  costComplete: boolean;
  inputWeight: number | null;
  yieldPct: number | null;
  standardYieldPct: number | null;
  wasteQty: number;
};

/** Writes a run down, with all that a later reader or its reversal needs. */
export async function logRun(tx: Transaction, run: RunLog): Promise<void> {
  const { id, prep, request, outputs } = run;
  await insertRow(tx, 'production_runs', {
    id,
    prep_id: prep.id,
    prep_name: prep.name,
    batches: request.batches,
    output_qty: outputs[0]!.actual_qty,
    output_inventory_id: prep.output_inventory_id,
    produced_by_name: request.producedBy,
    shift_id: run.shiftId,
    notes: request.notes,
    consumed: JSON.stringify(run.consumed),
    created_at: nowIso(),
    total_cost: run.totalCost,
    unit_cost: outputs[0]!.unit_cost,
    cost_complete: flagOf(run.costComplete),
    outputs: JSON.stringify(outputs),
    input_weight: run.inputWeight,
    yield_pct: run.yieldPct,
    standard_yield_pct: run.standardYieldPct,
    waste_qty: run.wasteQty,
    actuals_entered: flagOf(run.actuals.entered),
  });
}
