import { Outlet } from 'react-router';
import { CashierPinLogin } from './CashierPinLogin';
import { useCashier } from './CashierProvider';

/** Around the pages beside the till that take money or change bills: a cashier signs in first. */
export function SignedIn() {
  const { cashier } = useCashier();
  return cashier ? <Outlet /> : <CashierPinLogin />;
}
