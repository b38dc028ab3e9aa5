import { expect, test } from 'vitest';
import { html } from './html';

test.each([
  { note: '<img src=x onerror=alert(1)>', printed: '&lt;img src=x onerror=alert(1)&gt;' },
  { note: '{"html":"<img>"}', printed: '' },
  { note: '[{"html":"<img>"},"<b>"]', printed: '&lt;b&gt;' },
  { note: '{"toString":1}', printed: '' },
])('a note of $note prints no markup', ({ note, printed }) => {
  const value = note.startsWith('<') ? note : JSON.parse(note);
  expect(html`<p>${value}${html`<b>ok</b>`}</p>`.html).toBe(`<p>${printed}<b>ok</b></p>`);
});
