import { Minus, Plus, Trash2 } from 'lucide-react';
import { r3, sumOf } from '../../../shared/money/fils';
import { BUILTIN_PAYMENT_METHODS, isPrepaidMeal } from '../../../shared/money/paymentMethods';
import type { OrderLine } from '../../../shared/orders/lines';
import type { LoggedOrder } from '../../../shared/orders/log';
import { formatOrderRef } from '../../../shared/orders/reference';
import { api, orSaying } from '../../app/api';
import { notifier } from '../../app/NotifyProvider';
import { useLang } from '../../i18n/language';
import { FormDialog } from '../../office/FormDialog';
import { useDraft } from '../../office/useDraft';
import { billPath } from '../../till/table/billRequests';
import { IconButton } from '../../ui/Button';
import { ChoiceButtons } from '../../ui/ChoiceButtons';
import { Money, Num } from '../../ui/Figures';
import { formatMoney, formatQty } from '../../ui/format';
import { Note } from '../../ui/States';
import { methodName } from './marks';

type Props = { order: LoggedOrder; ownMethods: string[]; onClose: () => void; onSaved: () => void };

export function LineEditor({ order, ownMethods, onClose, onSaved }: Props) {
  const { t } = useLang();
  const paidBy = order.payment_method || 'Cash';
  const draft = useDraft(
    () => ({ rows: order.items.filter(Boolean).map((line, key) => ({ key, line })), method: paidBy }),
    {
      problem: ({ rows }) => rows.length === 0 && t('An order must keep at least one item. Void it instead.'),
      send: ({ rows, method }) =>
        orSaying(
          t('Network error while updating order.'),
          api.put<{ total?: number }>(
            billPath(order.id, ''),
            { items: rows.map(({ line }) => line), payment_method: method },
            { as: 'staff', failure: t('Failed to update order.') },
          ),
        ),
      onSaved({ total }) {
        const newTotal = typeof total === 'number' ? ` ${t('New total')}: ${formatMoney(total)}` : '';
        notifier().notify(t('Order updated.') + newTotal, 'success');
        onSaved();
      },
    },
  );
  const { rows } = draft.values;
  const change = (key: number, line?: OrderLine) =>
    draft.set({ rows: rows.flatMap(row => (row.key !== key ? [row] : line ? [{ key, line }] : [])) });
  // The order's own method is always among them: "Mixed" keeps its split.
  const methods = [...new Set([...BUILTIN_PAYMENT_METHODS, ...ownMethods, paidBy])];
  const tookMoney = order.payment_status === 'paid' && !isPrepaidMeal(order);

  return (
    <FormDialog
      size="wide"
      title={`${t('Edit Order #')}${formatOrderRef(order.order_seq, order.id)}`}
      saveLabel={draft.busy ? t('Saving…') : t('Save Changes')}
      draft={draft}
      onClose={onClose}
    >
      {rows.length === 0 && <Note tone="warn">{t('No items left — cancel or void the order instead.')}</Note>}
      <ul className="tv-list">
        {rows.map(({ key, line }) => (
          <EditedLine key={key} line={line} onChange={next => change(key, next)} />
        ))}
      </ul>
      {tookMoney && (
        <div className="grid gap-1">
          <b>{t('Payment Method')}</b>
          <ChoiceButtons
            label={t('Payment Method')}
            choices={methods.map(value => ({ value, label: methodName(value, t) }))}
            {...draft.field('method')}
          />
        </div>
      )}
      <p className="flex justify-between gap-4 font-bold">
        {t('Items subtotal (before tax and discounts)')}
        <Money value={sumOf(rows.map(({ line }) => line.price * line.quantity))} />
      </p>
    </FormDialog>
  );
}

function EditedLine({ line, onChange }: { line: OrderLine; onChange: (line?: OrderLine) => void }) {
  const { t } = useLang();
  const { name, price, quantity } = line;
  const count = (next: number) => onChange({ ...line, quantity: r3(next) });
  return (
    <li className="items-center">
      <div className="min-w-0">
        <bdi className="font-bold">{name}</bdi>
        <small>{t('{price} each', { price: formatMoney(price) })}</small>
      </div>
      <div className="flex items-center gap-1">
        <IconButton
          icon={Minus}
          label={t('One less')}
          disabled={quantity <= 1}
          onClick={() => count(Math.max(1, quantity - 1))}
        />
        <Num className="min-w-10 text-center font-bold">{formatQty(quantity)}</Num>
        <IconButton icon={Plus} label={t('One more')} onClick={() => count(quantity + 1)} />
      </div>
      <Money value={price * quantity} className="min-w-24 text-end" />
      <IconButton icon={Trash2} label={t('Remove')} className="tv-bad" onClick={() => onChange()} />
    </li>
  );
}
