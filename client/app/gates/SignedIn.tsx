import { Outlet } from 'react-router';
import { useCashier } from '../session/CashierProvider';
import { CashierPinLogin } from './CashierPinLogin';

/** Around the pages beside the till that take money or change bills: a cashier signs in first. */
export function SignedIn() {
  const { cashier } = useCashier();
  return cashier ? <Outlet /> : <CashierPinLogin />;
}
