import type { DoneReply } from '../../../shared/replies';
import type {
  BranchChangeRequest,
  BranchList,
  BranchRecord,
  CatalogMode,
  CreatedLocation,
  Location,
  LocationList,
  NewLocationRequest,
} from '../../../shared/web/locations';
import type { BranchSwitchRequest, LocationSwitchRequest, WebSession } from '../../../shared/web/session';
import type { StockMatrixReply } from '../../../shared/web/stockMatrix';
import type { RequestOptions } from '../../app/api';
import { translate } from '../../i18n/language';
import { withQuery } from '../useFilters';
import { askWeb, listIn } from './webApi';

export const fetchWebSession = () =>
  askWeb<WebSession>('get', 'session', { failure: translate('Not authenticated.') });

export const fetchLocations = async (type?: Location['type']) =>
  listIn(
    await askWeb<LocationList>('get', withQuery('locations', { type }), {
      failure: translate('Could not load locations.'),
    }),
    'locations',
  );

export const fetchBranches = async () =>
  listIn(
    await askWeb<BranchList>('get', 'branches', { failure: translate('Could not load branches.') }),
    'branches',
  );

export const createBranch = (name: string, address: string, catalog_mode: CatalogMode, callerId: string) =>
  askWeb<CreatedLocation, NewLocationRequest>('post', 'branches', {
    callerId,
    body: { name, address, catalog_mode },
    failure: translate('Could not create the branch.'),
  });

export const updateBranch = (id: string, body: BranchChangeRequest) =>
  askWeb<BranchRecord, BranchChangeRequest>('patch', `branches/${encodeURIComponent(id)}`, {
    body,
    failure: translate('Could not update the branch.'),
  });

export const createWarehouse = (name: string, address: string, callerId: string) =>
  askWeb<CreatedLocation, NewLocationRequest>('post', 'warehouses', {
    callerId,
    body: { name, address },
    failure: translate('Could not create the warehouse.'),
  });

export const updateWarehouse = (id: string, body: BranchChangeRequest) =>
  askWeb<BranchRecord, BranchChangeRequest>('patch', `warehouses/${encodeURIComponent(id)}`, {
    body,
    failure: translate('Could not update the warehouse.'),
  });

/** Whoever switches loads the page anew, so that nothing of the former location stays. */
export const switchLocation = (location_id: string) =>
  askWeb<DoneReply, LocationSwitchRequest>('post', 'switch-location', {
    body: { location_id },
    failure: translate('Could not switch location.'),
  });

export const switchToAllBranches = () =>
  askWeb<DoneReply, BranchSwitchRequest>('post', 'switch-branch', {
    body: { branch_id: '' },
    failure: translate('Could not switch branch.'),
  });

/** With `items: 0` its locations are all that is wanted. */
export const fetchStockMatrix = (options?: RequestOptions, query: { items?: 0 } = {}) =>
  askWeb<StockMatrixReply>('get', withQuery('stock/matrix', query), {
    ...options,
    failure: translate('Could not load the stock matrix.'),
  });
