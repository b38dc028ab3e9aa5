import { PackagePlus } from 'lucide-react';
import { useNavigate } from 'react-router';
import { isOnlineTill } from '../../app/device/onlineTill';
import { isThinEngine } from '../../app/device/thinEngine';
import { adminRedirect } from '../../app/pages/redirects';
import { useTablet } from '../../app/pairing/tablet';
import { useLang } from '../../i18n/language';
import { Button } from '../../ui/Button';
import { Empty } from '../../ui/States';

const PRODUCTS_PAGE = '/admin/products';

/** A new shop's till. The way to the products page is offered where this device may open it. */
export function EmptyCatalog() {
  const { t } = useLang();
  const navigate = useNavigate();
  const { isTablet } = useTablet();
  const device = { isTablet, isThin: isThinEngine(), onlineTill: isOnlineTill() };
  return (
    <Empty
      icon={PackagePlus}
      title={t('There are no products to sell yet')}
      hint={t('Add them on the products page, and they appear here.')}
    >
      {adminRedirect(PRODUCTS_PAGE, device) === null && (
        <Button onClick={() => navigate(PRODUCTS_PAGE)}>{t('Go to the products page')}</Button>
      )}
    </Empty>
  );
}
