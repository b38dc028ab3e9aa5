import { Languages, SunMoon } from 'lucide-react';
import { useTheme } from '../app/device/theme';
import { useLang } from '../i18n/language';
import { Button } from '../ui/Button';
import { Page } from '../ui/Page';
import { ControlSamples } from './ControlSamples';
import { FieldSamples } from './FieldSamples';
import { LayerSamples } from './LayerSamples';
import { ReportSamples } from './ReportSamples';
import { useSay } from './samples';
import { TableSamples } from './TableSamples';

/** Every piece of the kit in its states, for whoever builds a screen. Not part of the shop's program. */
export function KitPage() {
  const { lang, toggleLang } = useLang();
  const { toggleTheme } = useTheme();
  const say = useSay();
  return (
    <Page
      title={say('Components', 'المكوّنات')}
      description={say('Touch size, then back-office size', 'مقاس اللمس ثم مقاس الإدارة')}
      actions={
        <>
          <Button kind="quiet" icon={SunMoon} onClick={toggleTheme}>
            {say('Theme', 'المظهر')}
          </Button>
          <Button kind="quiet" icon={Languages} onClick={toggleLang}>
            {lang === 'ar' ? 'English' : 'العربية'}
          </Button>
        </>
      }
    >
      <ControlSamples />
      <FieldSamples />
      <LayerSamples />
      <div className="tv-office grid gap-8">
        <FieldSamples />
        <TableSamples />
        <ReportSamples />
      </div>
    </Page>
  );
}
