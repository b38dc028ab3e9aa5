import { Check, Delete, Keyboard, KeyboardOff } from 'lucide-react';
import { Icon } from '../../ui/Icon';
import { useLang } from '../language';
import { Key, KeyboardPanel } from './Key';
import type { KeyActions } from './OnScreenKeyboard';

export function NumberPad({ onKey, onBackspace, onEnter, onSwitch, onHide }: KeyActions) {
  const { t } = useLang();
  return (
    <KeyboardPanel className="osk-pad">
      {[...'123456789.0'].map(digit => (
        <Key key={digit} onPress={() => onKey(digit)}>
          {digit}
        </Key>
      ))}
      <Key soft label={t('backspace')} onPress={onBackspace}>
        <Icon of={Delete} />
      </Key>
      <Key soft label={t('Letters')} onPress={onSwitch}>
        <Icon of={Keyboard} />
      </Key>
      <Key soft onPress={onEnter}>
        <Icon of={Check} />
        <span className="text-xs">{t('Done')}</span>
      </Key>
      <Key soft label={t('Hide keyboard')} onPress={onHide}>
        <Icon of={KeyboardOff} />
      </Key>
    </KeyboardPanel>
  );
}
