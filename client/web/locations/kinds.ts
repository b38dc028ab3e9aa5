import { phrase } from '../../i18n/language';
import { LOCATION_KINDS } from '../../office/web/locationKinds';

/** What the page says for each kind of location. */
export const KINDS = {
  store: {
    ...LOCATION_KINDS.store,
    none: phrase('No branches yet.'),
    add: phrase('Add branch'),
    namePlaceholder: phrase('Branch name (e.g. Downtown)'),
    workHere: phrase('View & sell in this branch'),
    suspendTitle: phrase('Suspend branch?'),
  },
  warehouse: {
    ...LOCATION_KINDS.warehouse,
    none: phrase('No warehouses yet.'),
    add: phrase('Add warehouse'),
    namePlaceholder: phrase('Warehouse name (e.g. Central Warehouse)'),
    workHere: phrase('Work in this warehouse'),
    suspendTitle: phrase('Suspend warehouse?'),
  },
};
