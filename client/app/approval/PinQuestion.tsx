import { useEffect } from 'react';
import { setPinAsker } from '../api';
import { useStore } from '../store';
import { AdminPinDialog } from './AdminPinDialog';
import { askAfterRefusal, openQuestion } from './askForPin';

/**
 * Asks for the manager PIN: before an action that needs it, and after a request that the server refuses for want of
 * a right, which is then sent once more.
 */
export function PinQuestion() {
  const question = useStore(openQuestion);

  useEffect(() => {
    setPinAsker(askAfterRefusal);
    return () => {
      setPinAsker(undefined);
      openQuestion.get()?.answer('');
    };
  }, []);

  return (
    <AdminPinDialog
      open={question !== null}
      onTop
      title={question?.title}
      description={question?.description}
      onClose={() => question?.answer('')}
      onVerified={pin => question?.answer(pin)}
    />
  );
}
