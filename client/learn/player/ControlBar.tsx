import { Pause, Play, SkipBack } from 'lucide-react';
import { type PointerEvent, useEffect } from 'react';
import { clamp } from '../../../shared/clamp';
import { Icon } from '../../ui/Icon';
import { type ClockControls, clockText } from './clock';

type Props = {
  time: number;
  total: number;
  playing: boolean;
  controls: ClockControls;
  /** The time under a pointer that rests on the track; null when it has left. */
  onPreview: (time: number | null) => void;
};

export function ControlBar({ time, total, playing, controls, onPreview }: Props) {
  useKeys(controls);

  function timeUnder({ clientX, currentTarget }: PointerEvent): number {
    const { left, width } = currentTarget.getBoundingClientRect();
    return clamp((clientX - left) / width, 0, 1) * total;
  }

  function press(event: PointerEvent) {
    event.currentTarget.setPointerCapture(event.pointerId);
    onPreview(null);
    controls.seek(timeUnder(event));
  }

  function move(event: PointerEvent) {
    if (event.currentTarget.hasPointerCapture(event.pointerId)) controls.seek(timeUnder(event));
    else onPreview(timeUnder(event));
  }

  return (
    <div className="tv-film-bar" dir="ltr">
      <button type="button" aria-label={playing ? 'إيقاف مؤقت' : 'تشغيل'} onClick={controls.toggle}>
        <Icon of={playing ? Pause : Play} full />
      </button>
      <button type="button" aria-label="من البداية" onClick={() => controls.seek(0)}>
        <Icon of={SkipBack} full />
      </button>
      <time>{clockText(time)}</time>
      <div
        role="slider"
        tabIndex={0}
        aria-label="موضع العرض"
        aria-valuemin={0}
        aria-valuemax={total}
        aria-valuenow={Number(time.toFixed(1))}
        style={{ '--played': `${(time / total) * 100}%` }}
        onPointerDown={press}
        onPointerMove={move}
        onPointerLeave={() => onPreview(null)}
      />
      <time>{clockText(total)}</time>
    </div>
  );
}

function useKeys({ toggle, step, seek }: ClockControls): void {
  useEffect(() => {
    function press(event: KeyboardEvent) {
      const seconds = event.shiftKey ? 1 : 0.1;
      const actions: Record<string, () => void> = {
        ' ': toggle,
        ArrowLeft: () => step(-seconds),
        ArrowRight: () => step(seconds),
        Home: () => seek(0),
        0: () => seek(0),
      };
      const action = actions[event.key];
      if (!action || event.ctrlKey || event.altKey || event.metaKey) return;
      event.preventDefault(); // or Space also presses the button that has the focus
      action();
    }
    addEventListener('keydown', press);
    return () => removeEventListener('keydown', press);
  }, [toggle, step, seek]);
}
