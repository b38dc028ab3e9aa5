import { CircleAlert, CircleCheck } from 'lucide-react';
import { Icon } from '../../ui/Icon';

export type OutcomeProps = { ok: boolean; text: string };

/** How a save or a test went; it stays until the next one. */
export function Outcome({ ok, text }: OutcomeProps) {
  return (
    <p className={`flex items-center gap-2 font-semibold ${ok ? 'text-ok' : 'text-bad'}`}>
      <Icon of={ok ? CircleCheck : CircleAlert} />
      <bdi className="min-w-0 wrap-anywhere">{text}</bdi>
    </p>
  );
}
