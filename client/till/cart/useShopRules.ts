import { useEffect } from 'react';
import { MINUTE_MS } from '../../../shared/durations';
import { servicePercentOf, taxRateOf } from '../../../shared/money/branchPolicy';
import { atLeastZero } from '../../../shared/money/fils';
import type { PromotionRule } from '../../../shared/money/promotions';
import { useAfterWrites } from '../../app/useAfterWrites';
import { usePolled } from '../../app/usePolled';
import { type TillSettings, tillSettings, useTillSettings } from '../settings';
import type { CartActions } from './cart';
import type { SalesChannel } from './channels';
import type { MoneyRules } from './totals';

const OFFERS = /^\/api\/(promotions|business-settings)/;
const SETTINGS = /^\/api\/business-settings/;
const CHANNELS = /^\/api\/sales-channels/;

/** Keeps the cart to what the shop decides. Without an answer the last known rules go on. */
export function useShopRules({ setRules, setChannels, lookAtClock }: CartActions): void {
  const settings = useTillSettings();
  const { data: promotions, refresh: readPromotions } = usePolled<PromotionRule[]>(
    '/api/promotions/active',
    MINUTE_MS,
  );
  const { data: channels, refresh: readChannels } = usePolled<SalesChannel[]>(
    '/api/sales-channels',
    MINUTE_MS,
  );
  useAfterWrites(OFFERS, readPromotions);
  useAfterWrites(SETTINGS, tillSettings.reload);
  useAfterWrites(CHANNELS, readChannels);

  useEffect(() => {
    if (settings) setRules(rulesOf(settings));
  }, [settings, setRules]);
  useEffect(() => {
    if (Array.isArray(promotions)) setRules({ promotions });
  }, [promotions, setRules]);
  useEffect(() => {
    if (Array.isArray(channels)) setChannels(channels);
  }, [channels, setChannels]);

  useEffect(() => {
    const timer = setInterval(() => {
      lookAtClock();
      tillSettings.reload();
    }, MINUTE_MS);
    return () => clearInterval(timer);
  }, [lookAtClock]);
}

export function rulesOf(settings: TillSettings): Omit<MoneyRules, 'promotions'> {
  return {
    pricesIncludeTax: Boolean(settings.sale_prices_include_tax),
    taxRate: taxRateOf(settings),
    serviceCharge: { type: 'percent', value: servicePercentOf(settings) },
    loyalty: {
      enabled: Boolean(settings.loyalty_enabled),
      earnRate: atLeastZero(settings.loyalty_earn_rate),
      pointValue: atLeastZero(settings.loyalty_point_value),
      minRedeem: atLeastZero(settings.loyalty_min_redeem),
      maxPct: Number(settings.loyalty_max_redeem_pct) > 0 ? Number(settings.loyalty_max_redeem_pct) : 100,
    },
  };
}
