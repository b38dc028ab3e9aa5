import { useEffect, useReducer, useRef } from 'react';
import { handsRest, whenHandsRest } from './hands';

/** For so many milliseconds a card that is answered stays to be seen. */
const STAYS = 1000;
/** In milliseconds. Drops on a kitchen's screen are hands that never rest. */
const PATIENCE = 15_000;

type Placed<Card> = {
  card: Card;
  /** It has left this place, and takes no more presses. */
  answered: boolean;
};

/**
 * A board's cards, each at the place where it was: an answered one stays there for a moment, and no other slides
 * under the finger that pressed it. `placeOf` names the part of the board in which a card stands. Without `cards` the
 * board is still being loaded: its first ones need no wait.
 */
export function useSteadyBoard<Card extends { id: string }>(
  cards: Card[] | undefined,
  placeOf: (card: Card) => string = () => '',
): Placed<Card>[] {
  const before = useRef<Card[]>(undefined);
  const mayMove = useRef(false);
  const [, look] = useReducer((looks: number) => looks + 1, 0);

  const now = cards ?? [];
  const shown = before.current ?? [];
  const byId = new Map(now.map(card => [card.id, card]));
  const stillThere = (card: Card) => {
    const same = byId.get(card.id);
    return same && placeOf(same) === placeOf(card) ? same : undefined;
  };
  const answered = shown
    .filter(card => !stillThere(card))
    .map(({ id }) => id)
    .join();
  const isFree = mayMove.current || before.current === undefined || (answered === '' && handsRest());
  const placed = isFree
    ? now.map(card => ({ card, answered: false }))
    : shown.map(card => ({ card: stillThere(card) ?? card, answered: !stillThere(card) }));

  useEffect(() => {
    if (cards) before.current = placed.map(({ card }) => card);
    mayMove.current = false;
  });
  const waitsSince = useRef<number>(undefined);
  useEffect(() => {
    if (isFree) {
      waitsSince.current = undefined;
      return;
    }
    waitsSince.current ??= performance.now();
    const waitsUntil = waitsSince.current + PATIENCE;
    let callOff: (() => void) | undefined;
    const move = () => {
      mayMove.current = true;
      look();
    };
    const timer = setTimeout(() => (callOff = whenHandsRest(move, waitsUntil)), answered === '' ? 0 : STAYS);
    return () => {
      clearTimeout(timer);
      callOff?.();
    };
  }, [isFree, answered]);
  return placed;
}
