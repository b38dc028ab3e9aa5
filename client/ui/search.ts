import { westernDigits } from '../../shared/digits';
import { foldedName } from '../../shared/people';

const compared = (text: string) => westernDigits(foldedName(text));

/** Whether a text holds every word of the search, in any order and either digits and as few marks as people type. */
export function matcherOf(search: string): (text: string) => boolean {
  const words = compared(search.trim()).split(/\s+/);
  return text => {
    const searched = compared(text);
    return words.every(word => searched.includes(word));
  };
}
