import { useSteadyPlaces } from '../app/hands/useSteadyPlaces';
import type { Load } from '../app/reading/useLoad';

const NONE: never[] = [];

/** For a list whose rows are changed where they stand: one that sorts elsewhere by it moves only once the hands rest. */
export function useSteadyRows<Row extends { id: string }>(load: Load<Row[]>): Load<Row[]> {
  const rows = useSteadyPlaces(load.data ?? NONE, 'rows');
  return { ...load, data: load.data && rows };
}
