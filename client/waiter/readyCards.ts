import type { ReadyTicket } from '../../shared/kitchen';

type Card = Pick<ReadyTicket, 'id' | 'ready_at'>;

/** The cards of the last answer, and when the latest of all answers became ready. */
export type KnownCards = { ids: string[]; latest: string };

export const withNewest = (cards: Card[], known?: KnownCards): KnownCards => ({
  ids: cards.map(({ id }) => id),
  latest: [known?.latest ?? '', ...cards.map(({ ready_at }) => ready_at ?? '')].sort().at(-1)!,
});

/** An answer has the newest cards alone: once one of them is served, an older one takes its place, and is no news. */
export const justReady = <Of extends Card>(cards: Of[], { ids, latest }: KnownCards): Of[] =>
  cards.filter(({ id, ready_at }) => !ids.includes(id) && (ready_at ?? '') >= latest);
