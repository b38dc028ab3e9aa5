import type { ModifierGroupDoc, OptionDoc } from '../../../shared/optionGroups';
import { pick } from '../../../shared/pick';
import type { Driver, Transaction } from '../../db/contract';
import { queueDocument } from '../../sync/outbox';
import { listOptionGroups } from './queries';

const optionDoc = (option: OptionDoc): OptionDoc =>
  pick(option, 'id', 'name', 'price', 'sort_order', 'product_id');

/** Null when there is no such group, or it is a tab. */
export async function buildModifierGroupDoc(db: Driver, groupId: string): Promise<ModifierGroupDoc | null> {
  const [group] = await listOptionGroups(db, groupId);
  if (!group) return null;
  return {
    ...pick(group, 'id', 'name', 'group_type', 'required'),
    ...pick(group, 'prompt_on_add', 'recipe_scale_by_price', 'sort_order'),
    options: group.options.map(optionDoc),
    tabs: (group.tabs ?? []).map(tab => ({
      ...pick(tab, 'id', 'name', 'group_type', 'sort_order'),
      options: tab.options.map(optionDoc),
    })),
    product_ids: group.product_ids,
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
