import { beforeEach, expect, test, vi } from 'vitest';

const page = new EventTarget();
vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page));
const { whenHandsRest } = await import('./hands');

beforeEach(() => void vi.useFakeTimers());

const EVERY = 400;

test.each([
  { at: 'once nobody touches the page', patience: undefined, touches: ['pointermove'], done: 5000 },
  { at: 'once a busy hand rests', patience: undefined, touches: ['pointerdown', 'pointerup'], done: 5000 },
  { at: 'right after a press', patience: 3000, touches: ['pointerdown', 'pointerup'], done: 3200 },
  { at: 'not while a button is aimed at', patience: 3000, touches: ['pointermove'], done: 5000 },
])('what waits comes $at, waiting at most $patience ms', ({ patience, touches, done }) => {
  vi.advanceTimersByTime(10_000);
  for (const type of touches) page.dispatchEvent(new Event(type));
  const start = performance.now();
  let doneAfter: number | undefined;
  whenHandsRest(() => (doneAfter = performance.now() - start), patience && start + patience);
  for (let at = EVERY; at <= 4000; at += EVERY) {
    vi.advanceTimersByTime(EVERY);
    for (const type of touches) page.dispatchEvent(new Event(type));
  }
  vi.advanceTimersByTime(2000);
  expect(doneAfter).toBe(done);
});
