/** Milliseconds before each look. */
const LOOK_AFTER = [1000, 2000, 4000, 8000, 15_000];

/** For a request whose answer got lost: looks what became of it until `look` knows; undefined when it never does. */
export async function afterSilence<Found>(
  look: () => Promise<Found | undefined>,
): Promise<Found | undefined> {
  for (const wait of LOOK_AFTER) {
    await new Promise(resolve => setTimeout(resolve, wait));
    const found = await look();
    if (found !== undefined) return found;
  }
  return undefined;
}
