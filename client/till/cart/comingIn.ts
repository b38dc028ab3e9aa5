import { useEffect, useState } from 'react';
import { notify } from '../../app/notices';
import { createStore, useStore } from '../../app/store';
import { translate as t } from '../../i18n/language';

/** How many scans and taps are still on their way into the cart, because the server is asked about them first. */
const comingIn = createStore(0);

/** Until this settles, the cart can neither be paid nor make way: the product would be the next customer's. */
export async function whileComingIn<T>(work: Promise<T>): Promise<T> {
  comingIn.set(comingIn.get() + 1);
  try {
    return await work;
  } finally {
    comingIn.set(comingIn.get() - 1);
  }
}

/** For whatever ends this customer's cart, when it is pressed. It is pressed anew once the cart is complete. */
export function mustWaitForScan(): boolean {
  const waits = comingIn.get() > 0;
  if (waits) notify(t('An item is still on its way into the cart. Press again when it is there.'), 'info');
  return waits;
}

/** Shorter waits would only make a button flicker. */
const NOTICEABLE = 150;

/** For the button that is being waited for. */
export function useComingIn(): boolean {
  const some = useStore(comingIn) > 0;
  const [isLong, setIsLong] = useState(false);
  useEffect(() => {
    if (!some) return;
    const timer = setTimeout(setIsLong, NOTICEABLE, true);
    return () => {
      clearTimeout(timer);
      setIsLong(false);
    };
  }, [some]);
  return some && isLong;
}
