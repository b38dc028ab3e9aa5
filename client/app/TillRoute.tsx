import { Navigate } from 'react-router';
import { OpenShiftScreen } from '../till/shift/OpenShiftScreen';
import { refreshShift, useShift } from '../till/shift/shiftClient';
import { TillPage } from '../till/TillPage';
import { homeRedirect, tillScreen } from './guards';
import { isOnlineTill } from './onlineTill';
import { SettingsWait } from './SettingsWait';
import { CashierPinLogin } from './session/CashierPinLogin';
import { useCashier } from './session/CashierProvider';
import { useTablet } from './tablet';
import { featureSettings } from './useBusinessType';
import { WaitingForShiftScreen } from './WaitingForShiftScreen';
import { isWebEdition } from './webSession';

/** What the till's address shows to whoever stands before it. */
export function TillRoute() {
  const { cashier } = useCashier();
  const { features, loading } = featureSettings();
  const { isTablet } = useTablet();
  const shift = useShift();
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
      return <WaitingForShiftScreen refresh={refreshShift} />;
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
