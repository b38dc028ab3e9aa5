import { clamp } from '../../../shared/clamp';

/** Without an end, it stays until the next one. */
export type Caption = { at: number; until?: number; text: string };

const FADE = 0.18;

export function captionAt(captions: Caption[], t: number): { text: string; opacity: number } | null {
  const timed = captions.filter(({ at }) => Number.isFinite(at)).sort((a, b) => a.at - b.at);
  const index = timed.findLastIndex(({ at }) => at <= t);
  const caption = timed[index];
  if (!caption) return null;
  const { at, until = Number.NaN, text } = caption;
  const end = Number.isFinite(until) ? until : (timed[index + 1]?.at ?? Number.POSITIVE_INFINITY);
  return t < end ? { text, opacity: clamp(Math.min(t - at, end - t) / FADE, 0, 1) } : null;
}
