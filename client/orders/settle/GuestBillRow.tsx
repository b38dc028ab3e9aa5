import { Banknote, CreditCard, Printer, Wallet } from 'lucide-react';
import { paymentMethodLabel } from '../../app/paymentMethods';
import { useLang } from '../../i18n/language';
import { Button, IconButton } from '../../ui/Button';
import { Money } from '../../ui/Figures';
import type { LucideIcon } from '../../ui/Icon';
import { BillChip } from './BillChip';
import type { GuestBill } from './billSplit';

const ICONS: Record<string, LucideIcon> = { Cash: Banknote, Card: CreditCard, Wallet };

type Props = {
  bill: GuestBill;
  billCount: number;
  /** Some payment is on its way; `paying` when it is this bill's. */
  busy: boolean;
  paying: boolean;
  onPrint: () => void;
  onNextMethod: () => void;
  onPay?: () => void;
};

export function GuestBillRow({ bill, billCount, busy, paying, onPrint, onNextMethod, onPay }: Props) {
  const { t } = useLang();
  const { idx, amount, method, paid } = bill;
  const name = t('Bill {n}', { n: idx + 1 });
  return (
    <li aria-label={name} data-state={paid ? 'paid' : undefined}>
      <BillChip bill={idx} of={billCount} paid={paid}>
        {name}
      </BillChip>
      <Money value={amount} />
      <div>
        <IconButton icon={Printer} label={t('Print')} disabled={bill.lines.length === 0} onClick={onPrint} />
        <Button icon={ICONS[method]} disabled={paid || busy} onClick={onNextMethod}>
          {paymentMethodLabel(method, t)}
        </Button>
        {onPay && !paid && (
          <Button busy={paying} disabled={(busy && !paying) || !(amount > 0)} onClick={onPay}>
            {t('Pay')}
          </Button>
        )}
      </div>
    </li>
  );
}
