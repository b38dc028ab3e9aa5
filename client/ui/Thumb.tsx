import { useState } from 'react';

/** A small picture of a thing or person, or the first letter of its name where there is none that can be shown. */
export function Thumb({ name, image }: { name: string; image?: string | null }) {
  const [failed, setFailed] = useState('');
  const source = image?.trim() ?? '';
  const letter = Array.from(name.trim())[0] ?? '?';
  return (
    <span className="tv-thumb" aria-hidden="true">
      {source && source !== failed ? (
        <img src={source} alt="" loading="lazy" onError={() => setFailed(source)} />
      ) : (
        letter.toLocaleUpperCase()
      )}
    </span>
  );
}
