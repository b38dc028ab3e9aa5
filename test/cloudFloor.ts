import type { NewBusiness } from '../standins/cloud/businesses';
import type { TestCloud } from './cloud';
import { bodyOf } from './cloudShop';
import { addRow, makeProduct, makeTable, setFeatures } from './makers';

/** A restaurant in the cloud with a table, a dish for the grill, a waiter (6161) and a grill screen (7171). */
export async function openCloudFloor(cloud: TestCloud, wanted: Partial<NewBusiness> = {}) {
  const shop = await cloud.openShop(wanted);
  await setFeatures(shop, { tables: true, kds: true, waiter_app: true });
  await addRow(shop, 'categories', { id: 'grill', name: 'Grill', printer_name: 'Grill printer' });
  const dish = await makeProduct(shop, { name: 'Kebab', category: 'Grill' });
  const table = await makeTable(shop, { name: '1' });
  for (const device of ['waiter', 'kds'])
    await bodyOf(shop.put(`/api/${device}/settings`, { enabled: true }));
  await bodyOf(shop.post('/api/waiter/accounts', { name: 'Samer', pin: '6161' }));
  await bodyOf(shop.post('/api/kds/screens', { name: 'Kitchen', pin: '7171', stations: ['Grill'] }));
  const till = await shop.linkTill();
  const openShift = () => bodyOf(till.post('/api/shifts/open', { opening_float: 0 }));
  return { shop, dish, table, till, openShift };
}
