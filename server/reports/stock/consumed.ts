import { parseJsonArray } from '../../../shared/json';
import type { ConsumedLine } from '../../../shared/stock/preps';
import type { Driver } from '../../db/contract';
import type { ProductionRunRow } from '../../db/rows';
import type { ReportWindow } from '../../sales/window';
import { addUse, type ConsumptionMap } from '../../stock/consumption';
import { computePeriodConsumption } from '../../stock/periodConsumption';

/** What the window's sales used by recipe, and its production: flour that only goes into dough is no dead stock. */
export async function consumedIn(db: Driver, { fromISO, toISO }: ReportWindow): Promise<ConsumptionMap> {
  const used = await computePeriodConsumption(db, fromISO, toISO);
  const runs = await db.all<Pick<ProductionRunRow, 'consumed'>>(
    'SELECT consumed FROM production_runs WHERE created_at >= ? AND created_at < ? ORDER BY created_at, id',
    fromISO,
    toISO,
  );
  for (const { consumed } of runs) addUse(used, parseJsonArray<ConsumedLine>(consumed).filter(Boolean), 1);
  return used;
}
