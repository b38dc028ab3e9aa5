import { useEffect, useMemo, useReducer, useRef } from 'react';
import { handsRest, whenHandsRest } from './hands';

type Keyed = { id: string };

/**
 * What can be tapped, each at the place where it was: another device may add, remove or rearrange something in the
 * moment in which a finger comes down. The places change once the hands rest. Another `list` shows at once.
 */
export function useSteadyPlaces<Item extends Keyed>(items: Item[], list: string | false): Item[] {
  const shown = useRef({ items, list });
  const mayMove = useRef(false);
  const [rests, look] = useReducer((rests: number) => rests + 1, 0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: when the hands rest, it is asked again
  const steady = useMemo(() => {
    const before = shown.current;
    const stays = list === false || list !== before.list || continues(before.items, items);
    return stays || mayMove.current || handsRest() ? items : atPlacesOf(before.items, items);
  }, [items, list, rests]);

  const waitsSince = useRef<number>(undefined);
  useEffect(() => {
    shown.current = { items: steady, list };
    mayMove.current = false;
    if (steady === items) {
      waitsSince.current = undefined;
      return;
    }
    waitsSince.current ??= performance.now();
    return whenHandsRest(() => {
      mayMove.current = true;
      look();
    }, waitsSince.current);
  }, [steady, items, list]);
  return steady;
}

/** Nothing has moved; there may be more at the end. */
const continues = (before: Keyed[], now: Keyed[]) => before.every(({ id }, at) => id === now[at]?.id);

/** What is gone stays to be seen for this moment. */
function atPlacesOf<Item extends Keyed>(before: Item[], now: Item[]): Item[] {
  const byId = new Map(now.map(item => [item.id, item]));
  return before.map(item => byId.get(item.id) ?? item);
}
