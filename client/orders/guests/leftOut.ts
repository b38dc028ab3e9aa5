import type { LeftOut } from '../../../shared/guestOrders';
import type { Translate } from '../../i18n/language';
import { named } from '../../ui/format';

/** "Cake (without Tea)": the kitchen has the cake, and it does not go out without its tea. */
export const leftOutNames = (dishes: LeftOut[], t: Translate): string[] =>
  dishes.map(({ name, without }) =>
    without
      ? t('{dish} (without {parts})', { dish: named(name), parts: without.map(named).join('، ') })
      : name,
  );
