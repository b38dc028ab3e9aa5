import { useState } from 'react';
import type { DoneReply } from '../../../shared/replies';
import type { ForgottenPasswordRequest } from '../../../shared/web/session';
import { Button } from '../../ui/Button';
import { Form } from '../../ui/Form';
import { api } from '../api';
import { Failure } from '../window/SignInFrame';
import { EmailField, NO_SERVER } from './OwnerSignIn';

type Props = { email: string; onEmail: (email: string) => void; onBack: () => void };

/** Never tells whether the address is known. */
export function ForgottenPassword({ email, onEmail, onBack }: Props) {
  const [error, setError] = useState('');
  const [sent, setSent] = useState(false);
  const [busy, setBusy] = useState(false);

  async function send() {
    setError('');
    setBusy(true);
    const { status } = await api.post<DoneReply, ForgottenPasswordRequest>('/api/web/forgot-password', {
      email: email.trim().toLowerCase(),
    });
    setBusy(false);
    if (status === 0) setError(NO_SERVER);
    else if (status === 429) setError('محاولات كثيرة — انتظر قليلاً ثم أعد المحاولة.');
    else setSent(true);
  }

  const back = (
    <Button kind="quiet" onClick={onBack}>
      العودة لتسجيل الدخول
    </Button>
  );
  if (sent) {
    return (
      <>
        <p role="status">
          إذا كان البريد مسجّلاً لدينا فستصلك رسالة استعادة خلال دقائق. افتح الرابط من نفس الجهاز.
        </p>
        {back}
      </>
    );
  }
  return (
    <Form className="grid gap-4" onSave={send}>
      <EmailField value={email} onChange={onEmail} />
      <Failure>{error}</Failure>
      <Button kind="primary" size="xl" type="submit" busy={busy}>
        {busy ? '…' : 'إرسال رابط الاستعادة'}
      </Button>
      {back}
    </Form>
  );
}
