import type { OfBranch } from '../../../shared/reports/figures';
import { useLocationOfRow } from './useLocations';

/** Names a row's location, under the first words of the row, while several branches are in view. */
export function RowLocation({ of: row }: { of: OfBranch }) {
  const name = useLocationOfRow()(row);
  return (
    name && (
      <small className="block">
        <bdi>{name}</bdi>
      </small>
    )
  );
}
