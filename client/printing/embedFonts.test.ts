import { afterEach, expect, test, vi } from 'vitest';
import { embedFonts } from './embedFonts';

afterEach(() => vi.unstubAllGlobals());

test('only the style sheet of a ticket is read for its fonts, whatever a note says', async () => {
  const asked = vi.fn(async () => new Response(null, { status: 404 }));
  vi.stubGlobal('fetch', asked);
  const note = `url(/assets/guest.woff2) ${'url(/'.repeat(100_000)}`;
  const ticket = `<html><style>src: url("/assets/cairo.woff2")</style><body>${note}</body></html>`;
  expect(await embedFonts(ticket)).toBe(ticket);
  expect(await embedFonts(note)).toBe(note);
  expect(asked.mock.calls).toEqual([['/assets/cairo.woff2']]);
});
