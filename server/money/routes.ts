import { areaRouter } from '../http/router';

export const moneyRoutes = areaRouter();
