import { useEffect } from 'react';
import { Navigate } from 'react-router';
import { useShift } from '../till/shift/shiftClient';
import { TillPage } from '../till/TillPage';
import { homeRedirect, tillScreen } from './guards';
import { isOnlineTill } from './onlineTill';
import { fetchWhenIdle, later } from './page';
import { SettingsWait } from './SettingsWait';
import { CashierPinLogin } from './session/CashierPinLogin';
import { useCashier } from './session/CashierProvider';
import { useTablet } from './tablet';
import { featureSettings } from './useBusinessType';
import { WaitingForShiftScreen } from './WaitingForShiftScreen';
import { isWebEdition } from './webSession';

const OpenShiftScreen = later(() => import('../till/shift/OpenShiftScreen'), 'OpenShiftScreen');

/** What the till's address shows to whoever stands before it. */
export function TillRoute() {
  const { cashier } = useCashier();
  const { features, loading } = featureSettings();
  const { isTablet } = useTablet();
  const shift = useShift();
  useEffect(fetchWhenIdle, []);
  const screen = tillScreen({
    signedIn: cashier !== null,
    loading: loading || (features.shifts_required && shift.loading),
    shiftsRequired: features.shifts_required,
    shiftOpen: shift.current !== null,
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
