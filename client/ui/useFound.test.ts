import { expect, test } from 'vitest';
import { searchIn } from './useFound';

const items = ['أرز بسمتي', 'قهوة تركية', 'Cola 330', 'Diet Cola', 'آيس', 'ايس'].map(name => ({ name }));

test.each([
  { typed: 'ارز', found: ['أرز بسمتي'] }, // nobody types the hamza
  { typed: 'قهوه', found: ['قهوة تركية'] },
  { typed: 'COLA', found: ['Cola 330', 'Diet Cola'] },
  { typed: 'cola ٣٣٠', found: ['Cola 330'] },
  { typed: 'ايس', found: ['ايس', 'آيس'] },
])('whoever types $typed is offered $found', async ({ typed, found }) => {
  expect((await searchIn(items)(typed)).map(({ name }) => name)).toEqual(found);
});
