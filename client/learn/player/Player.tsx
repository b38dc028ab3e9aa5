import { type ReactNode, useState, useSyncExternalStore } from 'react';
import { ControlBar } from './ControlBar';
import { useClock } from './clock';

export const ST_W = 1920;
export const ST_H = 1080;
const BAR_HEIGHT = 44;

type Props = {
  total: number;
  passes: number;
  /** The frame that belongs to a second of the film. */
  children: (t: number) => ReactNode;
};

/** Plays a film on a canvas of fixed size, scaled to the window. */
export function Player({ total, passes, children: frameAt }: Props) {
  const { time, playing, controls } = useClock({ total, passes });
  const [preview, setPreview] = useState<number | null>(null);
  const scale = useSyncExternalStore(onResize, stageScale);
  const t = preview ?? time;
  return (
    <>
      <div className="tv-film-field">
        <div className="tv-film-stage" style={{ width: ST_W, height: ST_H, scale }}>
          {frameAt(t)}
        </div>
      </div>
      <ControlBar time={t} {...{ total, playing, controls }} onPreview={setPreview} />
    </>
  );
}

const stageScale = () => Math.max(0.05, Math.min(innerWidth / ST_W, (innerHeight - BAR_HEIGHT) / ST_H));

function onResize(tell: () => void) {
  addEventListener('resize', tell);
  return () => removeEventListener('resize', tell);
}
