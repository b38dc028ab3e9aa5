import type { DesktopPrintResult } from '../../shared/desktopBridge';

const MOST_REMEMBERED = 500;

/** Prints what has the same id once. A print that failed may be tried again. */
export function createOnce() {
  const prints = new Map<string, Promise<DesktopPrintResult>>();

  return (id: string | undefined, print: () => Promise<DesktopPrintResult>): Promise<DesktopPrintResult> => {
    if (!id) return print();
    const before = prints.get(id);
    if (before) return before;
    const result = print().then(outcome => {
      if (!outcome.success) prints.delete(id);
      return outcome;
    });
    prints.set(id, result);
    if (prints.size > MOST_REMEMBERED) prints.delete(prints.keys().next().value!);
    return result;
  };
}
