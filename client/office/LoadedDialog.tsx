import { type ReactNode, useEffect, useState } from 'react';
import type { Load } from '../app/reading/useLoad';
import { WaitingDialog } from './WaitingDialog';

type Props<T> = {
  of: Load<T>;
  title: string;
  failure?: string;
  onClose: () => void;
  children: (data: T) => ReactNode;
};

const BLINK = 400;

/** Opens a dialog when its data is there. A load that is slow or has failed stands in its place meanwhile. */
export function LoadedDialog<T>({ of: load, title, failure, onClose, children }: Props<T>) {
  const [slow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), BLINK);
    return () => clearTimeout(timer);
  }, []);
  if (load.data !== undefined) return children(load.data);
  return (
    (slow || load.failed) && <WaitingDialog load={load} title={title} failure={failure} onClose={onClose} />
  );
}
