import { type ReactNode, useState, useSyncExternalStore } from 'react';
import type { Lang } from '../../i18n/texts';
import { useLang } from '../language';
import { isOnScreenKeyboardEnabled, onKeyboardSwitched } from './deviceSwitch';
import { pressBackspace, pressEnter, pressKey } from './fields';
import { NumberPad } from './NumberPad';
import { TextKeyboard } from './TextKeyboard';
import { useTarget } from './useTarget';
import './keyboard.css';

/** Types into whichever field of the page has the focus, on tills that have no keyboard of their own. */
export function OnScreenKeyboard({ children }: { children: ReactNode }) {
  const { lang } = useLang();
  const enabled = useSyncExternalStore(onKeyboardSwitched, isOnScreenKeyboardEnabled);
  return (
    <>
      {children}
      {enabled && <Keyboard key={lang} lang={lang} />}
    </>
  );
}

export type KeyActions = {
  onKey: (key: string) => void;
  onBackspace: () => void;
  onEnter: () => void;
  /** Between the number pad and the letters. */
  onSwitch: () => void;
  onHide: () => void;
};

function Keyboard({ lang }: { lang: Lang }) {
  const [letters, setLetters] = useState(lang);
  const { field, visit, mode, setMode, hide } = useTarget();
  if (!field) return null;

  const actions: KeyActions = {
    onKey: key => pressKey(field, key),
    onBackspace: () => pressBackspace(field),
    onEnter: () => pressEnter(field),
    onSwitch: () => setMode(mode === 'num' ? 'text' : 'num'),
    onHide: hide,
  };
  if (mode === 'text') {
    return <TextKeyboard key={visit} letters={letters} onLetters={setLetters} {...actions} />;
  }

  function finish() {
    pressEnter(field!);
    if (field!.isConnected) field!.blur();
  }
  return <NumberPad field={field} {...actions} onEnter={finish} />;
}
