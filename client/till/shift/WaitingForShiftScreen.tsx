import { Clock } from 'lucide-react';
import { useEffect } from 'react';
import { useLang } from '../../i18n/language';
import { Empty } from '../../ui/States';
import { refreshShift } from './shiftClient';

/** A cashier tablet joins by itself once the main till has opened the shift. */
export function WaitingForShiftScreen() {
  const { t } = useLang();
  useEffect(() => {
    const timer = setInterval(refreshShift, 5000);
    return () => clearInterval(timer);
  }, []);

  return (
    <main className="grid min-h-dvh content-center">
      <Empty
        icon={Clock}
        title={t('Waiting for the shift to open')}
        hint={t('Open the shift from the main cashier machine — this tablet will join automatically.')}
      />
    </main>
  );
}
