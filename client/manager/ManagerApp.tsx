import { useCallback, useEffect, useState } from 'react';
import { BrowserRouter } from 'react-router';
import { LoadingTile } from '../app/LoadingTile';
import { OwnerLoginScreen } from '../app/owner/OwnerLoginScreen';
import { shopSettings } from '../app/useBusinessType';
import { ManagerLayout } from './ManagerLayout';
import { HOME, loadManagerSession, type ManagerSession } from './session';

/** The owner's phone: it shows the business and changes nothing in it. */
export function ManagerApp() {
  const [session, setSession] = useState<ManagerSession | null | 'loading'>('loading');

  const load = useCallback(async () => {
    const found = await loadManagerSession();
    // Whoever signs in now may have another business, with other reports switched on.
    if (found) shopSettings.reload();
    setSession(found);
  }, []);
  useEffect(() => {
    load();
  }, [load]);

  if (session === 'loading') return <LoadingTile />;
  if (!session) return <OwnerLoginScreen onSuccess={load} />;
  if (session.role === 'accountant' || session.role === 'inventory') return <BackOfficeOnly />;
  return (
    <BrowserRouter basename={HOME}>
      <ManagerLayout session={session} signedOutCallback={() => setSession(null)} />
    </BrowserRouter>
  );
}

/** In Arabic only, like the sign-in before it. */
function BackOfficeOnly() {
  return (
    <main lang="ar" dir="rtl" className="grid min-h-dvh place-items-center bg-ground p-4">
      <div className="tv-block grid max-w-96 justify-items-center gap-3 py-6 text-center">
        <b className="tv-mark size-12 text-2xl">T</b>
        <h1 className="text-lg font-bold">هذه الواجهة مخصّصة لحساب المشاهدة والمالك</h1>
        <p className="tv-quiet">حسابك يعمل من لوحة الإدارة على الويب، حيث تجد شاشاتك المسموحة.</p>
        <a className="tv-btn tv-btn-primary" href="/">
          فتح لوحة الإدارة
        </a>
      </div>
    </main>
  );
}
