// Runs in each page of the shell's windows. `START` is put in front of it by the shell.
import type { EventName, PageStart } from '../../bridge/messages';
import { publishBridge } from '../../bridge/pageBridge';
import { opensDevTools } from '../windowRules';

declare const START: PageStart;

export type FromShell =
  { id: number; answer?: unknown; error?: string } | { event: EventName; payload: unknown };

const globals = window as unknown as Record<string, unknown>;
const toShell = globals.__tavlinToShell as (message: string) => void;
delete globals.__tavlinToShell;

if (window === top && location.origin === START.origin) {
  const waiting = new Map<number, { resolve(answer: never): void; reject(error: Error): void }>();
  let lastId = 0;

  publishBridge(
    {
      request: (name, payload) =>
        new Promise((resolve, reject) => {
          waiting.set(++lastId, { resolve, reject });
          toShell(JSON.stringify({ id: lastId, name, payload }));
        }),
      listen(hear) {
        globals.__tavlinFromShell = (message: FromShell) => {
          if ('event' in message) return hear(message.event, message.payload);
          const request = waiting.get(message.id);
          waiting.delete(message.id);
          if (message.error === undefined) request?.resolve(message.answer as never);
          else request?.reject(new Error(message.error));
        };
      },
      publish: (name, value) => Object.defineProperty(window, name, { value: Object.freeze(value) }),
    },
    START,
  );
}

addEventListener(
  'keydown',
  event => opensDevTools(event.key, event.ctrlKey, event.shiftKey) && event.preventDefault(),
  true,
);
