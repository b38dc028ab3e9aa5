import { parseJsonArray } from '../../../shared/json';
import type { ConsumedLine, RunOutput } from '../../../shared/stock/preps';
import type { Driver } from '../../db/contract';
import type { ProductionRunRow } from '../../db/rows';

/** The outputs of a run; one logged before preps had several made its primary alone. */
export function runOutputs(run: ProductionRunRow): RunOutput[] {
  const outputs = parseJsonArray<RunOutput>(run.outputs);
  if (outputs.length > 0) return outputs;
  return [
    {
      key: 'primary',
      type: 'primary',
      inventory_id: run.output_inventory_id,
      name: '',
      unit: '',
      standard_qty: run.output_qty,
      actual_qty: run.output_qty,
      unit_cost: run.unit_cost,
      cost: run.total_cost,
    },
  ];
}

export const consumedLines = (run: ProductionRunRow): ConsumedLine[] => JSON.parse(run.consumed);

/** The latest runs, as the screens read them. */
export async function latestRuns(db: Driver, limit: number) {
  const runs = await db.all<ProductionRunRow>(
    'SELECT * FROM production_runs ORDER BY created_at DESC, id DESC LIMIT ?',
    limit,
  );
  return runs.map(run => ({
    ...run,
    consumed: consumedLines(run),
    outputs: runOutputs(run),
    actuals_entered: Boolean(run.actuals_entered),
  }));
}
