import { cellsOf, TooLargeWorkbook } from './sheetCells';

/** A thread that reads one file. */
addEventListener('message', async ({ data }: MessageEvent<Uint8Array<ArrayBuffer>>) => {
  postMessage(
    await cellsOf(data).catch(error => (error instanceof TooLargeWorkbook ? 'too large' : 'unreadable')),
  );
});
