import { type ReactNode, useEffect, useRef } from 'react';
import { useLang } from '../i18n/language';
import { InDoubt } from './InDoubt';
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
  const note = useRef<HTMLDivElement>(null);

  // The field that had the focus is locked now, and Enter should send the same again.
  useEffect(() => {
    if (inDoubt)
      note.current?.closest('form')?.querySelector<HTMLElement>('[type="submit"]:enabled')?.focus();
  }, [inDoubt]);

  return (
    <>
      <fieldset disabled={inDoubt} className="tv-locked contents disabled:pointer-events-none">
        {children}
      </fieldset>
      {inDoubt && (
        <div ref={note} data-in-doubt className="col-span-full w-full">
          <InDoubt onChange={startAfresh}>
            {error && <b className="block">{error}</b>}
            {t('This may be recorded already. Press the same button again: it is booked only once.')}
          </InDoubt>
        </div>
      )}
    </>
  );
}
