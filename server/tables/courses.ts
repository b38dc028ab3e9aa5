import { type CourseLine, lineCourse } from '../../shared/orders/courses';
import { nowIso } from '../clock';

/** Marks the lines of a new sale or round, in place, as told to the kitchen or held back. */
export function stampCourses(lines: unknown): void {
  if (!Array.isArray(lines)) return;
  const at = nowIso();
  for (const line of lines) {
    if (line !== null && typeof line === 'object') stampCourse(line, at);
  }
}

function stampCourse(line: CourseLine, at: string): void {
  const course = lineCourse(line);
  if (course > 1) {
    line.course = course;
    line.fired ||= 0;
    return;
  }
  delete line.course;
  line.fired = 1;
  line.fired_at ||= at;
}

/** The lines that the kitchen may hear of now. */
export function firedLines<Line extends CourseLine>(lines: Line[]): Line[] {
  return lines.filter(line => lineCourse(line) === 1 || line.fired);
}
