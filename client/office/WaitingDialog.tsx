import type { Load } from '../app/reading/useLoad';
import { Dialog, type DialogProps } from '../ui/Dialog';
import { LoadFailed, Loading } from '../ui/States';

type Props = Pick<DialogProps, 'title' | 'description' | 'size' | 'onClose'> & {
  load: Load<unknown>;
  failure?: string;
};

/** Stands in for a form's dialog until its data is there, so that nothing can be saved without it. */
export function WaitingDialog({ load, failure, ...dialog }: Props) {
  return (
    <Dialog {...dialog}>
      {load.failed ? <LoadFailed message={failure} onRetry={load.refresh} /> : <Loading />}
    </Dialog>
  );
}
