import { defineConfig } from 'vitest/config';

// The screens as built, in a real browser, against a real shop.
export default defineConfig({
  test: {
    root: new URL('../..', import.meta.url).pathname,
    include: ['test/browser/**/*.test.ts'],
    pool: 'forks',
    maxWorkers: 4,
    testTimeout: 120_000,
    hookTimeout: 60_000,
    // As long as playwright waits: the machine may be busy.
    expect: { poll: { timeout: 30_000 } },
    env: { FRONT_END: 'dist/client' },
  },
});
