import { isOwed } from '../../shared/accounts';

/** A customer or a delivery platform that owes the shop, or a supplier whom the shop owes. */
export type AccountProps = {
  kind: 'customer' | 'supplier' | 'settlement-account';
  account: { id: string; name: string; balance: number };
  onClose: () => void;
};

export const pathOf = ({ kind, account }: Omit<AccountProps, 'onClose'>): string =>
  `/api/${kind}s/${encodeURIComponent(account.id)}`;

/** The class that colours a balance. */
export const balanceTone = (balance: number): string => (isOwed(balance) ? 'tv-bad' : 'tv-ok');
