import { type RefObject, useEffect } from 'react';
import { whenHandsRest } from '../../app/hands/hands';

/** In milliseconds. Whoever was aiming at a line as a notice came or went has pressed by then. */
const AIMED = 1000;

/**
 * Notices stand under the lines and take room from them. As they come and go, no line slides under a finger: only a
 * moment later a long cart fills its room again, and shows its end if it did before. `shown`: which list it is, while
 * there is one.
 */
export function useSteadyLines(list: RefObject<HTMLElement | null>, shown: string | false): void {
  useEffect(() => {
    const lines = list.current;
    if (!shown || !lines) return;
    /** What is left free under the last line, in px. */
    let room = 0;
    const look = () => {
      const { clientHeight: height, scrollTop: top, scrollHeight } = lines;
      return { height, top, isAtEnd: top + height >= scrollHeight - room - 1 };
    };
    let seen = look();
    let timer: ReturnType<typeof setTimeout> | undefined;
    let callOff = () => {};

    const leaveRoom = (pixels: number) => {
      room = pixels;
      lines.style.setProperty('--room', `${room}px`);
    };
    const settle = () => {
      leaveRoom(0);
      if (seen.isAtEnd) lines.scrollTop = lines.scrollHeight;
    };
    const stop = () => {
      clearTimeout(timer);
      callOff();
    };

    const sizes = new ResizeObserver(() => {
      seen.height = lines.clientHeight;
      const slid = seen.top - lines.scrollTop;
      if (slid > 0) {
        leaveRoom(room + slid);
        lines.scrollTop = seen.top;
      }
      stop();
      timer = setTimeout(() => (callOff = whenHandsRest(settle, undefined, 0)), AIMED);
    });
    // Where somebody has scrolled to, and not where the lines went with their room.
    const remember = () => {
      if (lines.clientHeight === seen.height && lines.scrollTop !== seen.top) seen = look();
    };
    sizes.observe(lines);
    lines.addEventListener('scroll', remember, { passive: true });
    return () => {
      stop();
      sizes.disconnect();
      lines.removeEventListener('scroll', remember);
    };
  }, [list, shown]);
}
