import { Percent, Trash2 } from 'lucide-react';
import { memo, useState } from 'react';
import type { Discount } from '../../../shared/money/lines';
import { useLang } from '../../app/language';
import { Badge } from '../../ui/Badge';
import { IconButton } from '../../ui/Button';
import { Num } from '../../ui/Figures';
import { formatAmount, formatQty } from '../../ui/format';
import type { CartLine } from '../cart/line';
import { LineMoney, LineName, LineOptions } from './LineParts';
import { SentLineDiscount } from './SentLineDiscount';

type Props = {
  line: CartLine;
  onRemove: (line: CartLine) => void;
  /** Settles when the server has answered. Without it the line takes no discount. */
  onDiscount?: (line: CartLine, discount: Discount) => Promise<unknown>;
};

/** A line that the kitchen has already: it changes only with a manager, on the bill itself. */
export const SentCartRow = memo(function SentCartRow({ line, onRemove, onDiscount }: Props) {
  const { t } = useLang();
  const [open, setOpen] = useState(false);
  const { type, value } = line.lineDiscount ?? {};
  const discount = `${type} ${value}`;
  const [shown, setShown] = useState(discount);
  // The bill has taken the new discount.
  if (shown !== discount) {
    setShown(discount);
    setOpen(false);
  }

  return (
    <li className="tv-cartline">
      <div className="tv-cartline-top">
        <LineName line={line} />
        <LineMoney line={line} />
      </div>
      <div className="tv-cartline-tools">
        <span className="flex items-center gap-2">
          <Num className="tv-strong">
            × {line.weighed ? formatAmount(line.quantity) : formatQty(line.quantity)}
          </Num>
          <Badge>{t('Sent')}</Badge>
        </span>
        {onDiscount && (
          <IconButton
            icon={Percent}
            label={t('Discount (manager PIN)')}
            pressed={Boolean(line.lineDiscount)}
            onClick={() => setOpen(!open)}
          />
        )}
        <IconButton
          icon={Trash2}
          label={t('Remove from table (manager PIN)')}
          onClick={() => onRemove(line)}
        />
      </div>
      <LineOptions line={line} prices={false} />
      {line.note && (
        <p className="tv-cartline-more">
          ✎ <bdi>{line.note}</bdi>
        </p>
      )}
      {open && onDiscount && (
        <SentLineDiscount
          line={line}
          onApply={wanted => onDiscount(line, wanted)}
          onClose={() => setOpen(false)}
        />
      )}
    </li>
  );
});
