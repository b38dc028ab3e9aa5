import type { LeftOut } from '../../../shared/guestOrders';
import type { Translate } from '../../i18n/language';
import { named } from '../../ui/format';

/** "Cake, Lunch (without Tea)": the kitchen has lunch, and lunch does not go out without its tea. */
export const leftOutText = (dishes: LeftOut[], t: Translate): string =>
  dishes
    .map(({ name, without }) =>
      without
        ? t('{dish} (without {parts})', { dish: named(name), parts: without.map(named).join('، ') })
        : named(name),
    )
    .join('، ');
