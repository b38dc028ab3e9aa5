import { useLayoutEffect } from 'react';
import { pressBackspace, pressKey } from '../app/keyboard/fields';

const DIALOG = '[role="dialog"], [role="alertdialog"]';
const STOPS = ':is(input, textarea, button):not(:disabled, [tabindex="-1"])';
const NAMED_KEYS = ['Enter', 'Backspace', 'Tab', 'Escape'];
const FOCUS_WAIT_MS = 2000;

/** What was typed for a dialog that is not there yet; null while none is awaited. */
let held: KeyboardEvent[] | null = null;

// Added as the till loads, and so before the scanner's listener, which would take an amount for a code.
addEventListener('keydown', hold, { capture: true });

function hold(event: KeyboardEvent): void {
  const isTyping = event.key?.length === 1 || NAMED_KEYS.includes(event.key);
  if (!held || !isTyping || !event.isTrusted || event.ctrlKey || event.altKey || event.metaKey) return;
  event.preventDefault();
  event.stopImmediatePropagation();
  // An Enter that is still down from asking for the dialog is no answer to it.
  if (!(event.repeat && event.key === 'Enter')) held.push(event);
}

/** Stands in for a dialog while its code is fetched. What is typed meanwhile goes into the dialog once it opens. */
export function EarlyKeys() {
  useLayoutEffect(() => {
    const keys: KeyboardEvent[] = [];
    held = keys;
    return () => void handOver(keys);
  }, []);
  return null;
}

async function handOver(keys: KeyboardEvent[]): Promise<void> {
  await focusMoved();
  // A dialog that was called off leaves the focus on the till, where an Enter would press a button.
  if (document.activeElement?.closest(DIALOG)) {
    // Keys that are typed during this loop join its end.
    for (const key of keys) {
      pressAgain(key);
      await afterRender();
    }
  }
  if (held === keys) held = null;
}

/** A dialog takes the focus some renders after it has been put into the page. */
function focusMoved(): Promise<unknown> {
  return new Promise(resolve => {
    addEventListener('focusin', resolve, { once: true });
    setTimeout(resolve, FOCUS_WAIT_MS);
  }).then(afterRender);
}

const afterRender = () => new Promise(resolve => setTimeout(resolve));

function pressAgain({ key, code, shiftKey, timeStamp }: KeyboardEvent): void {
  const target = document.activeElement;
  if (!(target instanceof HTMLElement)) return;
  const again = new KeyboardEvent('keydown', { key, code, shiftKey, bubbles: true, cancelable: true });
  // A scanner is told from a person by the time between the keys.
  Object.defineProperty(again, 'timeStamp', { value: timeStamp });
  if (!target.dispatchEvent(again)) return;

  // A browser acts on real keys only, so this does what it would have done.
  if (key === 'Tab') focusBeside(target, shiftKey ? -1 : 1);
  else if (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) {
    if (key === 'Backspace') pressBackspace(target);
    else if (key.length === 1) pressKey(target, key);
  } else if (key === 'Enter' || key === ' ') target.click();
}

function focusBeside(from: HTMLElement, step: 1 | -1): void {
  const stops = [...(from.closest(DIALOG)?.querySelectorAll<HTMLElement>(STOPS) ?? [])];
  stops[stops.indexOf(from) + step]?.focus();
}
