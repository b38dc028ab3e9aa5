import { captionAt } from '../player/captions';
import { ST_H, ST_W } from '../player/Player';
import type { Tracks } from './anchors';
import { enter, fadeOut, track } from './motion';
import { clicksOf, Screens } from './Screens';
import { CENTRE, type Script } from './script';
import { Backdrop, TitleCard } from './TitleCard';

type Props = {
  script: Script;
  tracks: Tracks;
  intro: number;
  outro: number;
  showCaptions: boolean;
  t: number;
};

/** One frame of a film: the backdrop, its title cards, the window as the camera sees it, and the caption. */
export function Piece({ showCaptions, ...film }: Props) {
  const { script, intro, t } = film;
  const caption = showCaptions && captionAt(script.captions, t);
  return (
    <div className="tv-film" data-time={`t=${Math.floor(t)}s`}>
      <Backdrop t={t} />
      <TitleCard t={t} at={intro} until={intro + 4} {...script.opening} />
      <TitleCard t={t} {...script.closing} />
      <AppWindow {...film} />
      {caption && (
        <p className="tv-film-caption" style={{ opacity: caption.opacity }}>
          {caption.text}
        </p>
      )}
    </div>
  );
}

function AppWindow({ script, tracks, intro, outro, t }: Omit<Props, 'showCaptions'>) {
  const risen = enter(t, intro + 3.7, 0.9);
  const opacity = risen * fadeOut(t, outro + 0.9, 0.7);
  if (!(opacity > 0)) return null;
  const [x = 0, y = 0, zoom = 1] = track(
    [[0, ...CENTRE, 1], ...tracks.camera, [outro + 1.4, ...CENTRE, 0.85]],
    t,
  );
  const translate = `${ST_W / 2 - x * zoom}px ${ST_H / 2 - y * zoom + (1 - risen) * 260}px`;
  return (
    <div className="tv-film-window" style={{ opacity, translate, scale: zoom }}>
      <Screens script={script} t={t} />
      <Cursor {...{ script, tracks, outro, t, zoom }} />
    </div>
  );
}

const RIPPLE = 0.5;

/** It keeps its size on the stage however near the camera is. */
function Cursor({
  script,
  tracks,
  outro,
  t,
  zoom,
}: Omit<Props, 'showCaptions' | 'intro'> & { zoom: number }) {
  const [x, y] = track(tracks.cursor, t);
  const opacity = enter(t, tracks.cursor[0]?.[0] ?? 0, 0.4) * fadeOut(t, outro + 0.6);
  const click = clicksOf(script).findLast(({ at }) => at <= t && t - at < RIPPLE);
  const spread = click ? (t - click.at) / RIPPLE : 1;
  return (
    <div
      className="tv-film-cursor"
      data-presses={click?.anchor}
      style={{ opacity, translate: `${x}px ${y}px`, scale: 1.5 / zoom }}
    >
      {click && <i style={{ opacity: 1 - spread, scale: 0.4 + 0.9 * spread }} />}
      <svg viewBox="0 0 26 30" aria-hidden="true" style={{ scale: spread < 0.3 ? 0.9 : 1 }}>
        <path d="M2 2v22l6-5.5 4.2 9.5 4-1.8-4.2-9.2H20z" />
      </svg>
    </div>
  );
}
