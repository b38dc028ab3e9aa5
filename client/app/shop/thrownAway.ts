import { t } from '../../i18n/language';
import { kindOfShop } from './useBusinessType';

/** Where to record dishes that come back and can't be sold again. A void or a return puts their materials into stock. */
export const thrownAwayNote = (): string =>
  kindOfShop().features.stocktake
    ? t('What is thrown away still has to be recorded under “Stocktake & Waste”, or it stays in stock.')
    : '';
