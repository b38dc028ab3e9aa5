import { useState } from 'react';
import { Note } from '../../ui/States';
import { ProductName, SignInFrame } from '../window/SignInFrame';
import { ForgottenPassword } from './ForgottenPassword';
import { OwnerSignIn } from './OwnerSignIn';

type Props = {
  onSuccess: () => unknown;
  /** Someone was signed in until now. */
  expired?: boolean;
};

/** The owner's way into the web panel; in Arabic only. */
export function OwnerLoginScreen({ onSuccess, expired = false }: Props) {
  const [email, setEmail] = useState('');
  const [forgotten, setForgotten] = useState(false);
  return (
    <SignInFrame arabic>
      <ProductName />
      <p className="tv-quiet">{forgotten ? 'استعادة كلمة المرور' : 'تسجيل دخول المالك'}</p>
      <div className="my-6 grid w-full gap-4 text-start">
        {expired && !forgotten && (
          <div role="status">
            <Note tone="warn">انتهت جلسة الدخول. سجّل الدخول مجدداً لتكمل من حيث توقفت.</Note>
          </div>
        )}
        {forgotten ? (
          <ForgottenPassword email={email} onEmail={setEmail} onBack={() => setForgotten(false)} />
        ) : (
          <OwnerSignIn
            email={email}
            onEmail={setEmail}
            onSuccess={onSuccess}
            onForgotten={() => setForgotten(true)}
          />
        )}
      </div>
      <p className="tv-faint">لوحة إدارة Tavlin Web متعددة المتاجر — سجّل الدخول ببريد المالك.</p>
    </SignInFrame>
  );
}
