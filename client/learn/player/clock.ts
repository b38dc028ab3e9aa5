import { useEffect, useMemo, useState } from 'react';
import { clamp } from '../../../shared/clamp';
import { r3 } from '../../../shared/money/fils';

type Clock = { time: number; playing: boolean; passes: number };
type Length = { total: number; passes: number };

/** The clock so many seconds later. It starts over at the end, until the film has had all its passes. */
export function advance(clock: Clock, seconds: number, { total, passes }: Length): Clock {
  if (!clock.playing) return clock;
  const time = clock.time + seconds;
  if (time < total) return { ...clock, time };
  const played = clock.passes + 1;
  return played < passes
    ? { time: time % total, playing: true, passes: played }
    : { time: total, playing: false, passes: played };
}

/** 0:07.25 */
export function clockText(seconds: number): string {
  const hundredths = Math.floor(seconds * 100 + 1e-6);
  const two = (value: number) => String(Math.floor(value)).padStart(2, '0');
  return `${Math.floor(hundredths / 6000)}:${two((hundredths / 100) % 60)}.${two(hundredths % 100)}`;
}

export type ClockControls = ReturnType<typeof useClock>['controls'];

export function useClock({ total, passes }: Length) {
  const [clock, setClock] = useState<Clock>({ time: 0, playing: true, passes: 0 });

  useEffect(() => {
    if (!clock.playing) return;
    let last: number | undefined;
    let frame = requestAnimationFrame(function tick(now) {
      const seconds = (now - (last ?? now)) / 1000;
      last = now;
      setClock(old => advance(old, seconds, { total, passes }));
      frame = requestAnimationFrame(tick);
    });
    return () => cancelAnimationFrame(frame);
  }, [clock.playing, total, passes]);

  const controls = useMemo(() => {
    const move = (to: (time: number) => number) =>
      setClock(old => ({ ...old, time: clamp(r3(to(old.time)), 0, total) }));
    return {
      seek: (time: number) => move(() => time),
      step: (seconds: number) => move(time => time + seconds),
      // From the last frame, playing starts at the beginning.
      toggle: () =>
        setClock(({ time, playing }) => ({
          time: playing ? time : time % total,
          playing: !playing,
          passes: 0,
        })),
    };
  }, [total]);

  return { ...clock, controls };
}
