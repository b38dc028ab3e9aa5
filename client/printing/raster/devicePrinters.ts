import { isOnlineTill } from '../../app/device/onlineTill';
import { onlinePrinters } from './onlinePrinters';
import type { RasterPrinters } from './rasterPrinters';
import { thinPrinters } from './thinPrinters';

export const devicePrinters = (): RasterPrinters => (isOnlineTill() ? onlinePrinters : thinPrinters);
