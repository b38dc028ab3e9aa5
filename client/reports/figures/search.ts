import { westernDigits } from '../../../shared/digits';

/** Whether a text holds every word of the search, in any case and order and in either digits. */
export function matcherOf(search: string): (text: string) => boolean {
  const words = search.trim().toLowerCase().split(/\s+/);
  return text => {
    const searched = text.toLowerCase();
    return words.every(word => searched.includes(word) || searched.includes(westernDigits(word)));
  };
}
