import type { DeviceLoginRequest } from '../../../shared/deviceAccess';
import { Button } from '../../ui/Button';
import { Icon, type LucideIcon } from '../../ui/Icon';
import { PinPad, usePin } from '../../ui/NumberPad';
import { api, NO_ANSWER, type RefusedReply } from '../api';
import { useSubmit } from '../attempts/useSubmit';
import { LanguageChoice } from '../window/LanguageChoice';
import { SignInFrame } from '../window/SignInFrame';
import { type Sender, sendOnce } from './tokenSession';

const SHORTEST_PIN = 3;
const LONGEST_PIN = 8;

type Props<Answer> = {
  icon: LucideIcon;
  texts: { title: string; hint: string; enter: string; wrongPin: string; noAnswer: string };
  path: string;
  through?: Sender;
  /** Where the screen has words of its own for a refusal. */
  explain?: (refusal: RefusedReply) => string;
  onLogin: (answer: Answer) => void;
};

/** The PIN pad of a waiter's tablet or a kitchen's screen. */
export function DeviceSignIn<Answer>({
  icon,
  texts,
  path,
  through = sendOnce,
  explain,
  onLogin,
}: Props<Answer>) {
  const { pin, setPin, error, setError, type } = usePin();
  const { submit, busy } = useSubmit(() =>
    through(() =>
      api.post<Answer, DeviceLoginRequest>(path, { pin }, { failure: texts.wrongPin, within: 15_000 }),
    ),
  );

  async function signIn() {
    const reply = pin.length >= SHORTEST_PIN && (await submit());
    if (!reply) return;
    if (reply.ok) return onLogin(reply.data);
    if (reply.code === NO_ANSWER) return setError(texts.noAnswer);
    setError(explain?.(reply) ?? reply.error);
    setPin('');
  }

  return (
    <SignInFrame>
      <h1 className="flex items-center gap-3">
        <Icon of={icon} size="lg" />
        {texts.title}
      </h1>
      <p className="tv-quiet">{texts.hint}</p>
      <PinPad
        pin={pin}
        longest={LONGEST_PIN}
        onChange={type}
        onEnter={signIn}
        error={error}
        disabled={busy}
      />
      <Button kind="primary" size="xl" busy={busy} disabled={pin.length < SHORTEST_PIN} onClick={signIn}>
        {texts.enter}
      </Button>
      <LanguageChoice />
    </SignInFrame>
  );
}
