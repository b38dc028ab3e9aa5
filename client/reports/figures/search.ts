/** Whether a text holds every word of the search, in any case and order. */
export function matcherOf(search: string): (text: string) => boolean {
  const words = search.trim().toLowerCase().split(/\s+/);
  return text => words.every(word => text.toLowerCase().includes(word));
}
