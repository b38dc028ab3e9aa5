import { sellsGoods } from '../../../shared/businessTypes';
import { t } from '../../i18n/language';
import { kindOfShop } from './useBusinessType';

/**
 * Where to record dishes that come back: a void or a return puts their materials into stock. Goods that come back are
 * mostly sold again, so a shop of goods isn't told.
 */
export function thrownAwayNote(): string {
  const { features, businessType } = kindOfShop();
  return features.stocktake && !sellsGoods(businessType)
    ? t('What is thrown away still has to be recorded under “Stocktake & Waste”, or it stays in stock.')
    : '';
}
