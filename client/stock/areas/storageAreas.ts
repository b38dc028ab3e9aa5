import type { DoneReply } from '../../../shared/replies';
import type {
  AreaItems,
  AreaRequest,
  AreasReply,
  AssignItemsRequest,
  StorageAreaList,
  StorageSummary,
} from '../../../shared/web/storageAreas';
import type { RequestOptions } from '../../app/api';
import { translate } from '../../i18n/language';
import { askWeb } from '../../office/web/webApi';

const areaPath = (id: string) => `storage-areas/${encodeURIComponent(id)}`;

export const fetchStorageAreas = (options?: RequestOptions) =>
  askWeb<StorageAreaList>('get', 'storage-areas', {
    ...options,
    failure: translate('Could not load storage areas.'),
  });

export const fetchStorageSummary = (options?: RequestOptions) =>
  askWeb<StorageSummary>('get', 'storage-areas/summary', {
    ...options,
    failure: translate('Could not load the stock summary.'),
  });

/** At most 500 rows. `area` always goes along: empty, it asks for the items without a place. */
export const fetchAreaItems = (areaId: string, search = '', options?: RequestOptions) =>
  askWeb<AreaItems>(
    'get',
    `storage-areas/items?area=${encodeURIComponent(areaId)}${search && `&q=${encodeURIComponent(search)}`}`,
    { ...options, failure: translate('Could not load the items.') },
  );

export const addSuggestedAreas = () =>
  askWeb<AreasReply>('post', 'storage-areas/defaults', {
    body: {},
    failure: translate('Could not add the suggested areas.'),
  });

export const createStorageArea = (name: string, icon = '', callerId?: string) =>
  askWeb<AreasReply, AreaRequest>('post', 'storage-areas', {
    body: { name, icon },
    callerId,
    failure: translate('Could not add the storage area.'),
  });

export const updateStorageArea = (id: string, body: AreaRequest) =>
  askWeb<AreasReply, AreaRequest>('patch', areaPath(id), {
    body,
    failure: translate('Could not update the storage area.'),
  });

export const deleteStorageArea = (id: string) =>
  askWeb<AreasReply>('delete', areaPath(id), { failure: translate('Could not delete the storage area.') });

export const assignItemsToArea = (area_id: string | null, inventory_ids: string[]) =>
  askWeb<DoneReply, AssignItemsRequest>('put', 'storage-areas/assign', {
    body: { area_id, inventory_ids },
    failure: translate('Could not move the items.'),
  });
