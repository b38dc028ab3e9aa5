import type { PurchaseOrderHead } from '../../shared/purchasing/orders';
import type { Location } from '../../shared/web/locations';

/** Empty where there is only one place for goods to go. */
export const destinationOf = ({ branch_id }: PurchaseOrderHead, locations: Location[]): string =>
  locations.find(({ id }) => id === branch_id)?.name ?? '';
