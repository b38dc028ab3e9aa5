import { useSyncExternalStore } from 'react';

/** As in `css/till.css`. */
const phone = '(max-width: 699px)';

function onChange(listener: () => void): () => void {
  const media = matchMedia(phone);
  media.addEventListener('change', listener);
  return () => media.removeEventListener('change', listener);
}

/** There is room for the products or the order, and for few buttons. */
export const useOnPhone = (): boolean => useSyncExternalStore(onChange, () => matchMedia(phone).matches);
