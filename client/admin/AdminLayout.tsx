import { Lock, LogOut, Menu, Store, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import { Link, Outlet, useLocation, useNavigate } from 'react-router';
import { api } from '../app/api';
import { ErrorBoundary } from '../app/ErrorBoundary';
import { releaseAdminPin } from '../app/session/adminPin';
import { isWebEdition } from '../app/webSession';
import { useLang } from '../i18n/language';
import { IconButton } from '../ui/Button';
import { useOfficeSize } from '../ui/density';
import { Icon } from '../ui/Icon';
import { AdminGate } from './AdminGate';

/** The back office: the way in, and the frame around its pages. */
export function AdminLayout() {
  return (
    <AdminGate>
      <Frame />
    </AdminGate>
  );
}

function Frame() {
  const { t } = useLang();
  const { pathname } = useLocation();
  const [menuOpen, setMenuOpen] = useState(false);
  useOfficeSize();

  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever went somewhere has used the menu
  useEffect(() => setMenuOpen(false), [pathname]);

  return (
    <div className="tv-frame">
      <header className="tv-topbar" data-print-hide>
        <IconButton icon={Menu} label={t('Open menu')} onClick={() => setMenuOpen(true)} />
        Tavlin
      </header>
      <aside className="tv-side" data-state={menuOpen ? 'open' : undefined} data-print-hide>
        <header className="tv-side-head">
          <span className="tv-mark">T</span>
          <b>
            Tavlin <small>{t('Admin')}</small>
          </b>
          {menuOpen && <IconButton icon={X} label={t('Close menu')} onClick={() => setMenuOpen(false)} />}
        </header>
        <nav className="tv-nav" />
        <WaysOut />
      </aside>
      <main className="tv-main">
        <ErrorBoundary key={pathname} inline>
          <Outlet />
        </ErrorBoundary>
      </main>
    </div>
  );
}

function WaysOut() {
  const { t } = useLang();
  const navigate = useNavigate();
  const web = isWebEdition();

  function lock() {
    navigate('/');
    releaseAdminPin();
  }

  async function signOut() {
    await api.post('/api/web/logout');
    location.assign('/');
  }

  return (
    <footer className="tv-side-foot">
      <Link to={web ? '/till' : '/'}>
        <Icon of={Store} />
        {t('Back to Cashier')}
      </Link>
      <button type="button" onClick={web ? signOut : lock}>
        <Icon of={web ? LogOut : Lock} />
        {web ? t('Sign out') : t('Lock Admin & Exit')}
      </button>
    </footer>
  );
}
