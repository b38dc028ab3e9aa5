import type { ModifierGroupDoc, OptionDoc } from '../../../shared/optionGroups';
import { pick } from '../../../shared/pick';
import type { Driver, Transaction } from '../../db/contract';
import type { ModifierGroupRow } from '../../db/rows';
import { queueDocument } from '../../sync/outbox';
import { withOptions, withTabs } from './queries';

const optionDoc = (option: OptionDoc): OptionDoc =>
  pick(option, 'id', 'name', 'price', 'sort_order', 'product_id');

/** Null when there is no such group, or it is a tab. */
export async function buildModifierGroupDoc(db: Driver, groupId: string): Promise<ModifierGroupDoc | null> {
  const stored = await db.get<ModifierGroupRow>(
    'SELECT * FROM modifier_groups WHERE id = ? AND parent_id IS NULL',
    groupId,
  );
  if (!stored) return null;
  const [group] = await withTabs(db, await withOptions(db, [stored]));
  const offered = await db.all<{ product_id: string }>(
    'SELECT product_id FROM product_modifier_groups WHERE group_id = ? ORDER BY sort_order',
    groupId,
  );
  return {
    ...pick(group!, 'id', 'name', 'group_type', 'required'),
    ...pick(group!, 'prompt_on_add', 'recipe_scale_by_price', 'sort_order'),
    options: group!.options.map(optionDoc),
    tabs: (group!.tabs ?? []).map(tab => ({
      ...pick(tab, 'id', 'name', 'group_type', 'sort_order'),
      options: tab.options.map(optionDoc),
    })),
    product_ids: offered.map(({ product_id }) => product_id),
  };
}

/** Sends the group to the cloud as it is now, or its removal. Every change of a group ends here. */
export async function queueModifierGroupDoc(tx: Transaction, groupId: string | null): Promise<void> {
  if (groupId) await queueDocument(tx, 'modifier_groups', groupId, await buildModifierGroupDoc(tx, groupId));
}

export async function queueAllModifierGroupDocs(tx: Transaction): Promise<void> {
  const groups = await tx.all<{ id: string }>('SELECT id FROM modifier_groups WHERE parent_id IS NULL');
  for (const { id } of groups) await queueModifierGroupDoc(tx, id);
}
