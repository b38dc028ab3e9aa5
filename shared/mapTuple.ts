/** `map` for a list of known length: each result stands where its item stood, and none can be missing. */
export const mapTuple = <const Items extends readonly unknown[], Result>(
  items: Items,
  change: (item: Items[number], at: number) => Result,
) => items.map(change) as { -readonly [At in keyof Items]: Result };
