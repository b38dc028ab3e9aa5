import { isNetworkFault } from '../../../shared/cloudSync';
import { translate } from '../../i18n/language';

/** Why the cloud has not got something. What the network itself says of it helps nobody at the till. */
export const cloudFaultText = (told: string): string =>
  isNetworkFault(told) ? translate('no connection to the cloud') : told;
