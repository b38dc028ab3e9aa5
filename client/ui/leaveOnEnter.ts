import type { KeyboardEvent } from 'react';

/** For a field that is saved when it is left: Enter leaves it too, and does not save the form around it. */
export function leaveOnEnter(event: KeyboardEvent<HTMLInputElement>): void {
  if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
  event.preventDefault();
  event.currentTarget.blur();
}
