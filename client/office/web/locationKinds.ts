import { Store, Warehouse } from 'lucide-react';
import { phrase } from '../../i18n/language';

export const LOCATION_KINDS = {
  store: { icon: Store, one: phrase('Branch'), many: phrase('Branches') },
  warehouse: { icon: Warehouse, one: phrase('Warehouse'), many: phrase('Warehouses') },
};
