import type { KeyboardEvent } from 'react';

/** For a field that is saved when it is left: Enter leaves it too. */
export function leaveOnEnter(event: KeyboardEvent<HTMLInputElement>): void {
  if (event.key === 'Enter') event.currentTarget.blur();
}
