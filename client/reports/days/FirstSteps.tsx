import { Link } from 'react-router';
import { useLang } from '../../i18n/language';
import { useRights } from '../../office/useRights';

/** Where a shop that has never sold anything begins. */
export function FirstSteps() {
  const { t } = useLang();
  const { may } = useRights();
  const steps = [
    { to: '/admin/settings', label: t('Shop name and tax'), allowed: may('settings.manage') },
    { to: '/admin/products', label: t('Add your products'), allowed: may('products.manage') },
    { to: '/admin/cashiers', label: t('Add your cashiers'), allowed: may('employees.manage') },
    { to: '/admin/printing', label: t('Set up the printers'), allowed: may('settings.manage') },
  ];
  return steps
    .filter(({ allowed }) => allowed)
    .map(({ to, label }) => (
      <Link key={to} to={to} className="tv-btn">
        {label}
      </Link>
    ));
}
