import { westernDigits } from '../../shared/digits';
import { foldedName } from '../../shared/people';

/** Whether a text holds every word of the search, in any order and either digits and as few marks as people type. */
export function matcherOf(search: string): (text: string) => boolean {
  const words = foldedName(search.trim()).split(/\s+/);
  return text => {
    const searched = foldedName(text);
    return words.every(word => searched.includes(word) || searched.includes(westernDigits(word)));
  };
}
