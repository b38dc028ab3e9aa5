import { type ReactNode, useEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { createTurns } from '../../shared/inTurn';
import { drawn } from './drawn';

const inTurn = createTurns();

/**
 * Puts a receipt into the page's print root, where only printers see it, for as long as `print` takes.
 * There is one at a time: the next customer's waits until this one is printed.
 */
export const withPrintRoot = <T,>(
  receipt: ReactNode,
  print: (sheet: HTMLElement) => Promise<T>,
): Promise<T> => inTurn(() => mount(receipt, print));

async function mount<T>(receipt: ReactNode, print: (sheet: HTMLElement) => Promise<T>): Promise<T> {
  const node = document.createElement('div');
  node.className = 'print-node';
  document.getElementById('print-root')!.append(node);
  let unmount = () => {};
  try {
    await new Promise<void>((resolve, reject) => {
      const root = createRoot(node, { onUncaughtError: reject });
      unmount = () => root.unmount();
      root.render(
        <>
          {receipt}
          <WhenDrawn tell={resolve} />
        </>,
      );
    });
    const sheet = node.querySelector<HTMLElement>('.print-receipt')!;
    await drawn(sheet);
    return await print(sheet);
  } finally {
    unmount();
    node.remove();
  }
}

/** Comes into being together with everything beside it. */
function WhenDrawn({ tell }: { tell: () => void }) {
  useEffect(tell, [tell]);
  return null;
}
