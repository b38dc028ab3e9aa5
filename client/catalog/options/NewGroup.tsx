import { Plus } from 'lucide-react';
import { useState } from 'react';
import { MODIFIER_TYPES, type ModifierGroupRequest, type ModifierType } from '../../../shared/optionGroups';
import { notifier } from '../../app/NotifyProvider';
import { useLang } from '../../i18n/language';
import { Button } from '../../ui/Button';
import { Checkbox } from '../../ui/Checkbox';
import { Form } from '../../ui/Form';
import { Panel } from '../../ui/Page';
import { SelectField } from '../../ui/SelectField';
import { TextField } from '../../ui/TextField';
import { useEditing } from './editing';
import { isLockedOpen, MODIFIER_TYPE_INFO } from './kinds';

export function NewGroup() {
  const { t } = useLang();
  const { write, isBusy } = useEditing();
  const [name, setName] = useState('');
  const [type, setType] = useState<ModifierType>('choice');
  const [required, setRequired] = useState(false);
  const [prompts, setPrompts] = useState(true);
  const locked = isLockedOpen(type, required);

  async function add() {
    if (name.trim() === '') return notifier().notify(t('Enter a group name.'), 'warning');
    const body: ModifierGroupRequest = {
      name: name.trim(),
      group_type: type,
      required: type === 'choice' && required,
      prompt_on_add: locked || prompts ? 1 : 0,
    };
    if (
      !(await write('post', 'modifiers', {
        body,
        failure: t('Could not add the group.'),
        done: t('Group added.'),
      }))
    )
      return;
    setName('');
    setRequired(false);
    setPrompts(true);
  }

  return (
    <Panel title={t('Add option group')}>
      <Form onSave={add} className="grid gap-2">
        <div className="flex flex-wrap items-end gap-x-4 gap-y-2">
          <TextField
            label={t('Group name')}
            className="w-64"
            placeholder={t('e.g. Fries type')}
            value={name}
            onChange={setName}
          />
          <SelectField
            label={t('Type')}
            className="w-56"
            value={type}
            onChange={setType}
            options={MODIFIER_TYPES.map(value => ({ value, label: t(MODIFIER_TYPE_INFO[value].label) }))}
          />
          {type === 'choice' && <Checkbox label={t('Required')} checked={required} onChange={setRequired} />}
          {type !== 'variable' && (
            <Checkbox
              label={t('Open options on add')}
              disabled={locked}
              checked={locked || prompts}
              onChange={setPrompts}
            />
          )}
          <Button type="submit" kind="primary" icon={Plus} busy={isBusy('post modifiers')}>
            {t('Add')}
          </Button>
        </div>
        <div className="tv-hint">
          <p>{t(MODIFIER_TYPE_INFO[type].hint)}</p>
          {type !== 'variable' && (
            <p>
              {locked
                ? t('Required groups always open on add.')
                : t(
                    'On: tapping the product opens the options first. Off: the item goes straight to the cart — tap the line in the cart to pick options.',
                  )}
            </p>
          )}
        </div>
      </Form>
    </Panel>
  );
}
