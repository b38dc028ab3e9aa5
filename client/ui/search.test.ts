import { expect, test } from 'vitest';
import { matcherOf } from './search';

test.each([
  { typed: 'ارز', text: 'أرز بسمتي', isFound: true }, // nobody types the hamza
  { typed: 'مكسرات', text: 'مكسّرات مشكلة', isFound: true },
  { typed: 'قهوه تركيه', text: 'قهوة تركية', isFound: true },
  { typed: '٣٣٠ COLA', text: 'Cola 330', isFound: true },
  { typed: 'كولا 330', text: 'كولا ٣٣٠', isFound: true },
  { typed: 'cola 500', text: 'Cola 330', isFound: false },
])('a search for "$typed" finds "$text": $isFound', ({ typed, text, isFound }) => {
  expect(matcherOf(typed)(text)).toBe(isFound);
});
