import { Store, Warehouse } from 'lucide-react';
import { phrase } from '../../i18n/language';

/** What the page says for each kind of location. */
export const KINDS = {
  store: {
    icon: Store,
    one: phrase('Branch'),
    many: phrase('Branches'),
    none: phrase('No branches yet.'),
    add: phrase('Add branch'),
    namePlaceholder: phrase('Branch name (e.g. Downtown)'),
    workHere: phrase('View & sell in this branch'),
    suspendTitle: phrase('Suspend branch?'),
  },
  warehouse: {
    icon: Warehouse,
    one: phrase('Warehouse'),
    many: phrase('Warehouses'),
    none: phrase('No warehouses yet.'),
    add: phrase('Add warehouse'),
    namePlaceholder: phrase('Warehouse name (e.g. Central Warehouse)'),
    workHere: phrase('Work in this warehouse'),
    suspendTitle: phrase('Suspend warehouse?'),
  },
};
