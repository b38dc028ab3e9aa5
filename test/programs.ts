import type { TestProject } from 'vitest/node';
import { buildPrograms } from '../scripts/build.mjs';

/** Before the first test, and again before those that follow a change while Vitest watches. */
export async function setup(project: TestProject): Promise<void> {
  await buildPrograms();
  project.onTestsRerun(async () => {
    await buildPrograms();
  });
}
