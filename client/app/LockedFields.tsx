import { type ReactNode, useEffect, useRef } from 'react';
import { useLang } from '../i18n/language';
import { Button } from '../ui/Button';
import { Note } from '../ui/States';
import { notifier } from './NotifyProvider';
import type { Submission } from './useSubmit';

type Props = {
  of: Partial<Pick<Submission, 'inDoubt' | 'startAfresh'>>;
  /** Why it failed, where no notice has said so. */
  error?: string;
  children: ReactNode;
};

/** A form's fields. What may be booked already is sent again as it was, so until that is known nobody changes them. */
export function LockedFields({ of: { inDoubt = false, startAfresh }, error, children }: Props) {
  const { t } = useLang();
  const { confirm } = notifier();
  const note = useRef<HTMLDivElement>(null);

  // The field that had the focus is locked now, and Enter should send the same again.
  useEffect(() => {
    if (inDoubt) note.current?.closest('form')?.querySelector<HTMLElement>('[type="submit"]')?.focus();
  }, [inDoubt]);

  async function unlock() {
    const question = t(
      'What you send next is recorded as another one. Look first whether this one is there.',
    );
    const options = { title: t('This may be recorded already.'), confirmText: t('Change it'), danger: true };
    if (await confirm(question, options)) startAfresh?.();
  }

  return (
    <>
      <fieldset disabled={inDoubt} className="tv-locked contents disabled:pointer-events-none">
        {children}
      </fieldset>
      {inDoubt && (
        <div ref={note} data-in-doubt className="col-span-full basis-full">
          <Note tone="warn" className="tv-in-doubt">
            <p role="alert">
              {error && <b className="block">{error}</b>}
              {t('This may be recorded already. Press the same button again: it is booked only once.')}
            </p>
            {startAfresh && <Button onClick={unlock}>{t('Change it')}</Button>}
          </Note>
        </div>
      )}
    </>
  );
}
