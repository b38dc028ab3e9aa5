/** A small picture of a thing or person, or the first letter of its name where there is none. */
export function Thumb({ name, image }: { name: string; image?: string | null }) {
  const letter = Array.from(name.trim())[0] ?? '?';
  return (
    <span className="tv-thumb" aria-hidden="true">
      {image?.trim() ? <img src={image} alt="" loading="lazy" /> : letter.toLocaleUpperCase()}
    </span>
  );
}
