import type { DoneReply } from '../../../shared/replies';
import type { StockItem, StockItemUses } from '../../../shared/stock/items';
import { api, factsOf } from '../../app/api';
import { translate } from '../../i18n/language';
import type { Action } from '../../office/useAction';
import { itemPath } from './useStockRecords';

const MOST_NAMED = 6;

export const deleteItem = (item: StockItem): Action<unknown> => ({
  key: item.id,
  ask: {
    title: translate('Delete material?'),
    message: translate(
      '"{name}" will be removed from stock. An item still used by a recipe, an option or a prep is refused.',
      { name: item.name },
    ),
    confirmText: translate('Delete'),
  },
  async send() {
    const reply = await api.delete<DoneReply>(itemPath(item), undefined, {
      as: 'staff',
      failure: translate('Failed to delete item.'),
    });
    const uses = factsOf(reply, 'in_use')?.refs;
    return !reply.ok && uses ? { ...reply, error: stillUsed(item, uses) } : reply;
  },
  done: translate('Item deleted.'),
});

function stillUsed({ name }: StockItem, { products, options, preps }: StockItemUses): string {
  const users = [...products, ...options, ...preps];
  const refs = users.slice(0, MOST_NAMED).join('، ') + (users.length > MOST_NAMED ? '…' : '');
  return translate('"{name}" is still used by: {refs}. Unlink it from those recipes first.', { name, refs });
}
