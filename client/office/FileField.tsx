import './office.css';
import { LoaderCircle, Upload } from 'lucide-react';
import { type ChangeEvent, type DragEvent, type ReactNode, use, useState } from 'react';
import { FormStopped } from '../ui/Form';
import { Icon } from '../ui/Icon';

type Props = {
  /** The chosen file's name, or the invitation to choose one. */
  label: string;
  hint?: ReactNode;
  accept: string;
  busy?: boolean;
  disabled?: boolean;
  onFile: (file: File) => void;
};

/** A place to press for a file, or to drop one on. */
export function FileField({ label, hint, accept, busy, disabled, onFile }: Props) {
  const [over, setOver] = useState(false);
  const stopped = use(FormStopped);
  const closed = busy || disabled || stopped;

  function hover(event: DragEvent) {
    event.preventDefault();
    setOver(!closed);
  }

  function drop(event: DragEvent) {
    event.preventDefault();
    setOver(false);
    const [file] = event.dataTransfer.files;
    if (file && !closed) onFile(file);
  }

  return (
    <label
      className="tv-drop"
      data-over={over || undefined}
      onDragOver={hover}
      onDragLeave={() => setOver(false)}
      onDrop={drop}
    >
      <input
        type="file"
        className="sr-only"
        accept={accept}
        disabled={closed}
        onChange={takingFile(onFile)}
      />
      <Icon of={busy ? LoaderCircle : Upload} size="lg" className={busy ? 'tv-spin' : undefined} />
      <b>
        <bdi>{label}</bdi>
      </b>
      {hint && <small>{hint}</small>}
    </label>
  );
}

/** Empties the chooser at once, or the same file could not be chosen again after it was mended. */
export const takingFile = (onFile: (file: File) => void) => (event: ChangeEvent<HTMLInputElement>) => {
  const file = event.target.files?.[0];
  event.target.value = '';
  if (file) onFile(file);
};
