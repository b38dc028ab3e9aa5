import { parentPort, workerData } from 'node:worker_threads';
import { parseJson } from '../../shared/json';

/** A member of an object as JSON text; a long list comes as several, in order. */
export type JsonPiece = { key: string; json: string };

const ITEMS_IN_A_PIECE = 200;

function piecesOf([key, value]: [string, unknown]): JsonPiece[] {
  if (!Array.isArray(value) || value.length === 0) return [{ key, json: JSON.stringify(value) }];
  return Array.from({ length: Math.ceil(value.length / ITEMS_IN_A_PIECE) }, (_, piece) => ({
    key,
    json: JSON.stringify(value.slice(piece * ITEMS_IN_A_PIECE, (piece + 1) * ITEMS_IN_A_PIECE)),
  }));
}

const parsed = parseJson(new TextDecoder().decode(workerData));
parentPort!.postMessage(
  parsed && typeof parsed === 'object' ? Object.entries(parsed).flatMap(piecesOf) : null,
);
