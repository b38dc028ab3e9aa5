import { type RefObject, useEffect } from 'react';
import { whenHandsRest } from '../../app/hands/hands';

/** In milliseconds. Whoever was aiming at a line as the notice went has pressed by then. */
const AIMED = 1000;

/**
 * When a notice under them goes, the lines of a long cart do not slide down under a finger at once: for a moment the room
 * that they would fill stays free. `shown`: which list it is, while there is one.
 */
export function useSteadyLines(list: RefObject<HTMLElement | null>, shown: string | false): void {
  useEffect(() => {
    const lines = list.current;
    if (!shown || !lines) return;
    let { clientHeight: height, scrollTop: top } = lines;
    let room = 0;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let callOff = () => {};
    const leaveRoom = (pixels: number) => {
      room = pixels;
      lines.style.setProperty('--room', `${room}px`);
    };
    const sizes = new ResizeObserver(() => {
      height = lines.clientHeight;
      if (lines.scrollTop >= top) return;
      leaveRoom(room + top - lines.scrollTop);
      lines.scrollTop = top;
      stop();
      timer = setTimeout(() => (callOff = whenHandsRest(() => leaveRoom(0), undefined, 0)), AIMED);
    });
    // Where somebody has scrolled to, and not where the lines went as their list grew.
    const remember = () => {
      if (lines.clientHeight === height) top = lines.scrollTop;
    };
    function stop() {
      clearTimeout(timer);
      callOff();
    }
    sizes.observe(lines);
    lines.addEventListener('scroll', remember, { passive: true });
    return () => {
      stop();
      sizes.disconnect();
      lines.removeEventListener('scroll', remember);
    };
  }, [list, shown]);
}
