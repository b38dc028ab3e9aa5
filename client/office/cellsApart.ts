import { type cellsOf, type SheetCells, TooLargeWorkbook } from './sheetCells';

/** No honest list takes so long, on a slow computer either. */
const LONGEST_MS = 60_000;

/**
 * Reads the cells in a thread of its own. A few hundred letters can keep the reader busy for ever, and the page, which may
 * be the till's window, goes on meanwhile.
 */
export const cellsApart: typeof cellsOf = bytes => {
  const worker = new Worker(new URL('./sheetWorker.ts', import.meta.url), { type: 'module' });
  const cells = new Promise<SheetCells>((resolve, reject) => {
    const giveUp = () => reject(new TooLargeWorkbook());
    setTimeout(giveUp, LONGEST_MS);
    worker.onerror = giveUp; // out of memory
    worker.onmessage = ({ data }: MessageEvent<SheetCells | 'too large' | 'unreadable'>) => {
      if (data === 'too large') giveUp();
      else if (data === 'unreadable') reject(new Error('Neither a workbook nor a text.'));
      else resolve(data);
    };
    worker.postMessage(bytes);
  });
  return cells.finally(() => worker.terminate());
};
