import { Cover } from '../../ui/Dialog';
import { OwnerLoginScreen } from './OwnerLoginScreen';

/** Above the page whose sign-in has ended: what is typed there stays, and goes on. */
export const SignInAgain = ({ onSuccess }: { onSuccess: () => Promise<boolean> }) => (
  <Cover title="تسجيل دخول المالك">
    <OwnerLoginScreen expired onSuccess={onSuccess} />
  </Cover>
);
