import type { ModifierGroup } from '../../shared/optionGroups';

/** Products without such a group go straight into the cart; their options can be picked on the line. */
export const groupsNeedPrompt = (groups: ModifierGroup[]): boolean =>
  groups.some(({ group_type, required, prompt_on_add }) =>
    Boolean(group_type === 'variable' || required || (prompt_on_add ?? 1)),
  );
