import { BaseSequencer, type TestSpecification } from 'vitest/node';

/** They take a minute and more, which their size doesn't tell. */
const LONGEST = /\/(tour|nonsense)\w*\.test\.ts$/;

/**
 * Vitest remembers how long each file took, and begins with the largest where it has run none yet. The files of a
 * project follow each other: a process and its browser end where the next file belongs to another.
 */
export class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const sorted = await super.sort(files);
    const isLongest = ({ moduleId }: TestSpecification) => LONGEST.test(moduleId);
    const rest = sorted.filter(file => !isLongest(file));
    const projects = [...new Set(rest.map(({ project }) => project.name))].sort();
    return [
      ...sorted.filter(isLongest),
      ...projects.flatMap(name => rest.filter(({ project }) => project.name === name)),
    ];
  }
}
