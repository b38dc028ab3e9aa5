import { Navigate } from 'react-router';
import { TillPage } from '../till/TillPage';
import { homeRedirect } from './guards';
import { isOnlineTill } from './onlineTill';
import { SettingsWait } from './SettingsWait';
import { CashierPinLogin } from './session/CashierPinLogin';
import { useCashier } from './session/CashierProvider';
import { featureSettings } from './useBusinessType';
import { isWebEdition } from './webSession';

/** What the till's address shows to whoever stands before it. */
export function TillRoute() {
  const { cashier } = useCashier();
  const { loading } = featureSettings();
  if (!cashier) return <CashierPinLogin />;
  return loading ? <SettingsWait /> : <TillPage />;
}

export function HomeRoute() {
  const { cashier } = useCashier();
  const elsewhere = homeRedirect({
    isWeb: isWebEdition(),
    onlineTill: isOnlineTill(),
    signedIn: cashier !== null,
  });
  return elsewhere ? <Navigate to={elsewhere} replace /> : <TillRoute />;
}
