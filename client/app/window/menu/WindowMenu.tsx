import { Maximize, Minimize, Minus, Power } from 'lucide-react';
import { useEffect, useState } from 'react';
import { t } from '../../../i18n/language';
import { HeaderButton } from '../../../ui/HeaderButton';
import { Menu } from '../../../ui/Menu';
import { desktopBridge } from '../../device/desktop';
import { endAfterPaper } from '../../leaving/paperUnderWay';
import { saleToLose } from '../../leaving/saleUnderWay';
import { confirm } from '../../notifier';

/** A touch till fills the screen and has no keyboard to leave it with. */
export function WindowMenu() {
  const [fullScreen, setFullScreen] = useState(true);
  const [open, setOpen] = useState(false);
  const bridge = desktopBridge();

  // biome-ignore lint/correctness/useExhaustiveDependencies: the window may have changed each time the menu opens or closes
  useEffect(() => {
    desktopBridge()
      ?.windowState?.()
      .then(state => setFullScreen(state.fullScreen), ignore);
  }, [open]);

  function toggleFullScreen() {
    bridge?.toggleFullScreen?.().then(state => setFullScreen(state.fullScreen), ignore);
  }

  async function quit() {
    const total = saleToLose();
    const question = total
      ? t('There is an unpaid sale of {total} in the cart, and it would be lost. Close Tavlin anyway?', {
          total,
        })
      : t('Close Tavlin on this device?');
    const sure = await confirm(question, {
      title: t('Close the app'),
      confirmText: t('Close the app'),
      danger: true,
    });
    if (sure)
      void endAfterPaper(
        () => bridge?.quitApp?.().catch(ignore),
        t('The program closes when everything is printed.'),
      );
  }

  return (
    <Menu
      onOpenChange={setOpen}
      trigger={<HeaderButton icon={fullScreen ? Minimize : Maximize} label={t('Window')} />}
      items={[
        {
          label: fullScreen ? t('Exit full screen') : t('Full screen'),
          icon: fullScreen ? Minimize : Maximize,
          onSelect: toggleFullScreen,
        },
        { label: t('Minimize'), icon: Minus, onSelect: () => bridge?.minimizeWindow?.().catch(ignore) },
        { label: t('Close the app'), icon: Power, tone: 'bad', line: true, onSelect: quit },
      ]}
    />
  );
}

const ignore = () => undefined;
