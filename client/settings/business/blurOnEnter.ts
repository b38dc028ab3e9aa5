import type { KeyboardEvent } from 'react';

/** For the `input` of a field that is saved when it is left: Enter leaves it too. */
export const blurOnEnter = {
  onKeyDown(event: KeyboardEvent<HTMLInputElement>) {
    if (event.key === 'Enter') event.currentTarget.blur();
  },
};
