import type { FloorTable } from '../../shared/tables';
import { useLang } from '../i18n/language';
import { Num } from '../ui/Figures';
import { formatShortTime } from '../ui/format';

/** For whoever chooses a free table: "Reserved 20:30". */
export function ReservedFor({ table: { order, reservation } }: { table: FloorTable }) {
  const { t } = useLang();
  if (order || !reservation) return null;
  return (
    <span className="tv-warn">
      {t('Reserved')} <Num>{formatShortTime(reservation.reserved_at)}</Num>
    </span>
  );
}
