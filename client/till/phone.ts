import { useSyncExternalStore } from 'react';

/** A hook that follows the screen, also when it is turned. */
function screenHook(query: string): () => boolean {
  function onChange(listener: () => void): () => void {
    const media = matchMedia(query);
    media.addEventListener('change', listener);
    return () => media.removeEventListener('change', listener);
  }
  return () => useSyncExternalStore(onChange, () => matchMedia(query).matches);
}

/** There is room for the products or the order, and for few buttons. As in `css/till.css`. */
export const useOnPhone = screenHook('(max-width: 699px)');

/** Not on an upright tablet: the search would lie under the header's other buttons. */
export const useRoomyHeader = screenHook('(min-width: 900px), (min-width: 700px) and (max-height: 599px)');
