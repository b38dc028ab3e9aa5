import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** They take a minute and more, which their size doesn't tell. */
const LONGEST = /\/(tour|nonsense)\w*\.test\.ts$/;

/** Vitest remembers how long each file took, and begins with the largest where it has run none yet. */
export class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files);
    const isLongest = ({ moduleId }: TestSpecification) => LONGEST.test(moduleId);
    return [...sorted.filter(isLongest), ...sorted.filter(file => !isLongest(file))];
  }
}
