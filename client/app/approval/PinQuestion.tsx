import { useEffect, useState } from 'react';
import { useLang } from '../../i18n/language';
import { setPinAsker } from '../api';
import { AdminPinDialog } from './AdminPinDialog';

type Question = { answer: (pin: string) => void };

/**
 * Whatever the server refuses for want of a right, the manager can approve on the spot; the request is then
 * sent once more. Requests that are refused together share one question.
 */
export function PinQuestion() {
  const { t } = useLang();
  const [question, setQuestion] = useState<Question | null>(null);

  useEffect(() => {
    let open: Promise<string> | undefined;
    setPinAsker(() => {
      open ??= new Promise<string>(resolve => {
        setQuestion({
          answer(pin) {
            open = undefined;
            setQuestion(null);
            resolve(pin);
          },
        });
      });
      return open;
    });
    return () => setPinAsker(undefined);
  }, []);

  return (
    <AdminPinDialog
      open={question !== null}
      onTop
      title={t('Manager approval')}
      description={t('Enter the manager PIN to continue.')}
      onClose={() => question?.answer('')}
      onVerified={pin => question?.answer(pin)}
    />
  );
}
