import { afterAll, vi } from 'vitest';
import { compileOnce } from './compileOnce';

// One process runs many test files. Each begins with modules, an environment, globals and timers of its own.
vi.resetModules();
compileOnce();
const env = { ...process.env };

afterAll(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  for (const name of Object.keys(process.env)) delete process.env[name];
  Object.assign(process.env, env);
});
