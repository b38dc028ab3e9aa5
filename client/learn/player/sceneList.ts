import { parseJson } from '../../../shared/json';
import { r3 } from '../../../shared/money/fils';

type EpisodeSceneList = { name: string; dur: number }[];

const LONGEST_TEXT = 16 * 1024;
const MOST_SCENES = 50;
const LONGEST_SCENE = 300;

/** The scenes that a film's page lists; null for a list that cannot be played. */
export function readSceneList(text: unknown): EpisodeSceneList | null {
  const scenes = typeof text === 'string' && text.length <= LONGEST_TEXT && parseJson(text);
  if (!Array.isArray(scenes) || scenes.length === 0 || scenes.length > MOST_SCENES) return null;
  const isScene = (scene: { name?: unknown; dur?: unknown } | null) =>
    typeof scene?.name === 'string' &&
    typeof scene.dur === 'number' &&
    scene.dur > 0 &&
    scene.dur <= LONGEST_SCENE;
  return scenes.every(isScene) ? scenes : null;
}

/** How often the film plays before it stops: for ever, unless the page asks for a count in the exact form. */
export function readPasses(text: unknown): number {
  const playback = typeof text === 'string' && text.length <= 256 && parseJson(text);
  const { mode, count, ...more } = Object(playback);
  const isCount = Number.isInteger(count) && count >= 1 && count <= 99;
  return mode === 'times' && isCount && Object.keys(more).length === 0 ? count : Number.POSITIVE_INFINITY;
}

/** The second at which the scene of that name begins. NaN when there is none. */
export type Cue = (scene: string) => number;

export function cueTable(scenes: EpisodeSceneList): { cue: Cue; total: number; missing: Set<string> } {
  const starts = new Map<string, number>();
  const missing = new Set<string>();
  let total = 0;
  for (const { name, dur } of scenes) {
    if (!starts.has(name)) starts.set(name, r3(total));
    total += dur;
  }
  function cue(scene: string): number {
    if (!starts.has(scene)) missing.add(scene);
    return starts.get(scene) ?? Number.NaN;
  }
  return { cue, total: r3(total), missing };
}
