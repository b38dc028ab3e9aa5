import { Unplug } from 'lucide-react';
import { useLang } from '../i18n/language';
import { Empty } from '../ui/States';
import { LoadingTile } from './LoadingTile';
import { useBusinessType } from './useBusinessType';

/** In the till's place until the shop's settings are known: without them it would sell by the wrong rules. */
export function SettingsWait({ failed = false }: { failed?: boolean }) {
  const { t } = useLang();
  const settings = useBusinessType();
  if (!failed && !settings.failed) return <LoadingTile />;
  return (
    <main className="grid min-h-dvh content-center" role="status">
      <Empty
        icon={Unplug}
        title={t("The shop's settings cannot be read")}
        hint={t('This screen keeps trying and opens by itself. If it takes long, restart the program.')}
      />
    </main>
  );
}
