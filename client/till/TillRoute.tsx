import './css/till.css';
import './css/products.css';
import './css/cart.css';
import './css/soldOut.css';
import './css/shift.css';
import './css/table.css';
import { useEffect } from 'react';
import { Navigate } from 'react-router';
import { homeRedirect, tillScreen } from '../app/guards';
import { isOnlineTill } from '../app/onlineTill';
import { fetchWhenIdle, later } from '../app/page';
import { SettingsWait } from '../app/SettingsWait';
import { CashierPinLogin } from '../app/session/CashierPinLogin';
import { useCashier } from '../app/session/CashierProvider';
import { useTablet } from '../app/tablet';
import { useBusinessType } from '../app/useBusinessType';
import { isWebEdition } from '../app/webSession';
import { useShift } from './shift/shiftClient';
import { WaitingForShiftScreen } from './shift/WaitingForShiftScreen';
import { TillPage } from './TillPage';

const OpenShiftScreen = later(() => import('./shift/OpenShiftScreen'), 'OpenShiftScreen');

/** What the till's address shows to whoever stands before it. */
export function TillRoute() {
  const { cashier } = useCashier();
  const { features, loading } = useBusinessType();
  const { isTablet } = useTablet();
  const shift = useShift();
  useEffect(fetchWhenIdle, []);
  const screen = tillScreen({
    signedIn: cashier !== null,
    loading: loading || (features.shifts_required && shift.loading),
    shiftsRequired: features.shifts_required,
    // One that a sale on another device opened still waits for its drawer to be counted.
    shiftOpen: shift.current !== null && !shift.current.shift.awaits_count,
    isTablet,
  });
  switch (screen) {
    case 'sign-in':
      return <CashierPinLogin />;
    case 'settings':
      return <SettingsWait failed={shift.failed} />;
    case 'waiting-for-shift':
      return <WaitingForShiftScreen />;
    case 'open-shift':
      return <OpenShiftScreen />;
    case 'till':
      return <TillPage />;
  }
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
