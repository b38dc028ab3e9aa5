import type { Response } from 'express';

/**
 * Sends a list of any length piece by piece. A year of orders as one text would hold up every sale while it is
 * put together. What fails on the way ends the connection: half a list must not pass for a whole one.
 */
export async function sendLongList<Row>(
  res: Response<Row[]>,
  write: (send: (piece: Row[]) => void) => Promise<void>,
): Promise<void> {
  let sent = 0;
  const send = (piece: Row[]) => {
    if (piece.length === 0) return;
    if (sent === 0) res.type('json');
    res.write((sent === 0 ? '[' : ',') + JSON.stringify(piece).slice(1, -1));
    sent += piece.length;
  };
  try {
    await write(send);
  } catch (error) {
    if (sent === 0) throw error;
    console.error('API Error:', error);
    res.destroy();
    return;
  }
  if (sent === 0) res.json([]);
  else res.end(']');
}
