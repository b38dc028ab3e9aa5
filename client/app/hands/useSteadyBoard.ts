import { useEffect, useLayoutEffect, useReducer, useRef } from 'react';
import { AIMING, handsRest, whenHandsRest } from './hands';

/** For so many milliseconds a card that is answered stays to be seen. */
const STAYS = 1000;

type Placed<Card> = {
  card: Card;
  /** It has left this place, and takes no more presses. */
  answered: boolean;
};

/**
 * A board's cards, each at the place where it was: an answered one stays there for a moment, and no other slides
 * under the finger that pressed it. `placeOf` names the part of the board in which a card stands. Without `cards` the
 * board is still being loaded: its first ones need no wait. Another `list`, such as a filter's, shows at once.
 */
export function useSteadyBoard<Card extends { id: string }>(
  cards: Card[] | undefined,
  placeOf: (card: Card) => string = () => '',
  list = '',
): Placed<Card>[] {
  const before = useRef<Card[]>(undefined);
  const listBefore = useRef(list);
  const mayMove = useRef(false);
  const [, look] = useReducer((looks: number) => looks + 1, 0);

  const now = cards ?? [];
  const shown = before.current ?? [];
  const byId = new Map(now.map(card => [card.id, card]));
  const stillThere = (card: Card) => {
    const same = byId.get(card.id);
    return same && placeOf(same) === placeOf(card) ? same : undefined;
  };
  const answered = idsOf(shown.filter(card => !stillThere(card)));
  const isOther = before.current === undefined || list !== listBefore.current;
  const isFree =
    mayMove.current || isOther || (answered === '' && (idsOf(now) === idsOf(shown) || handsRest()));
  const placed = isFree
    ? now.map(card => ({ card, answered: false }))
    : shown.map(card => ({ card: stillThere(card) ?? card, answered: !stillThere(card) }));

  // Before anything else happens: a slow screen would take back what `move` has just allowed.
  useLayoutEffect(() => {
    if (cards) before.current = placed.map(({ card }) => card);
    listBefore.current = list;
    mayMove.current = false;
  });
  const waitsSince = useRef<number>(undefined);
  useEffect(() => {
    if (isFree) {
      waitsSince.current = undefined;
      return;
    }
    waitsSince.current ??= performance.now();
    const since = waitsSince.current;
    let callOff: (() => void) | undefined;
    const move = () => {
      mayMove.current = true;
      look();
    };
    // Drops on a kitchen's screen are hands that never rest.
    const wait = () => (callOff = whenHandsRest(move, since, AIMING));
    const timer = setTimeout(wait, answered === '' ? 0 : STAYS);
    return () => {
      clearTimeout(timer);
      callOff?.();
    };
  }, [isFree, answered]);
  return placed;
}

const idsOf = (cards: { id: string }[]) => cards.map(({ id }) => id).join();
