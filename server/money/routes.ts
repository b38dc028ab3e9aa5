import { areaRouter } from '../http/router';
import { channelRoutes } from './channelRoutes';
import { paymentMethodRoutes } from './paymentMethodRoutes';
import { promotionRoutes } from './promotionRoutes';
import { settlementRoutes } from './settlementRoutes';

export const moneyRoutes = areaRouter();

for (const routes of [channelRoutes, settlementRoutes, paymentMethodRoutes, promotionRoutes]) {
  moneyRoutes.use(routes);
}
