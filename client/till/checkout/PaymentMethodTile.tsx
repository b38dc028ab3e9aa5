import { Banknote, CreditCard, UserRound, Wallet } from 'lucide-react';
import { type PaymentMethodEntry, paymentMethodLabel } from '../../app/paymentMethods';
import { useLang } from '../../i18n/language';
import type { LucideIcon } from '../../ui/Icon';
import { Tile } from '../../ui/Tile';

type Look = { icon: LucideIcon; color: string };

const BUILTIN: Record<string, Look> = {
  Cash: { icon: Banknote, color: 'var(--ok)' },
  Card: { icon: CreditCard, color: 'var(--info)' },
  Wallet: { icon: Wallet, color: 'var(--violet)' },
};

const OWN: Record<PaymentMethodEntry['kind'], Look> = {
  cash: { icon: Banknote, color: 'var(--ok)' },
  paid: { icon: CreditCard, color: 'var(--info)' },
  receivable: { icon: UserRound, color: 'var(--warn)' },
};

type Props = {
  method: string;
  /** Of a method that the owner added. */
  kind?: PaymentMethodEntry['kind'];
  /** Missing where a tap pays at once. */
  chosen?: boolean;
  /** A dialog opens with the focus here. */
  first?: boolean;
  onClick: () => void;
};

export function PaymentMethodTile({ method, kind, chosen, first, onClick }: Props) {
  const { t } = useLang();
  const look = kind ? OWN[kind] : BUILTIN[method]!;
  return (
    <Tile {...look} aria-pressed={chosen} data-first={first ? '' : undefined} onClick={onClick}>
      <bdi>{paymentMethodLabel(method, t)}</bdi>
    </Tile>
  );
}
