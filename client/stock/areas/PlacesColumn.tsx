import { ArrowDown, ArrowUp, Pencil, Plus, Trash2 } from 'lucide-react';
import { useState } from 'react';
import type { StorageArea } from '../../../shared/web/storageAreas';
import { useLang } from '../../i18n/language';
import { changesOf } from '../../office/changes';
import { useAction } from '../../office/useAction';
import { Button, Buttons, IconButton } from '../../ui/Button';
import { Form } from '../../ui/Form';
import { Icon } from '../../ui/Icon';
import { Panel } from '../../ui/Page';
import { TextField } from '../../ui/TextField';
import { areaIcons, iconOfArea, USUAL_ICON } from './areaIcons';
import { addSuggestedAreas, createStorageArea, deleteStorageArea, updateStorageArea } from './storageAreas';
import { useWalkingOrder } from './useWalkingOrder';

const LONGEST_NAME = 60;

type Reload = { reload: () => Promise<void> };

export function PlacesColumn({
  areas: stored,
  suggests,
  reload,
}: Reload & { areas: StorageArea[]; suggests: boolean }) {
  const { t } = useLang();
  const { areas, move } = useWalkingOrder(stored, reload);
  const { run, isBusy } = useAction(reload);
  const [editing, setEditing] = useState<string>();

  const remove = ({ id, name }: StorageArea) =>
    run({
      key: id,
      ask: {
        title: t('Delete storage area'),
        message: t('Delete «{name}»? Its items move to «No storage place». Quantities are not touched.', {
          name,
        }),
        confirmText: t('Delete'),
      },
      send: () => deleteStorageArea(id),
    });

  return (
    <Panel title={t('Places, in walking order')}>
      {areas.length === 0 && suggests && (
        <Button busy={isBusy('suggested')} onClick={() => run({ key: 'suggested', send: addSuggestedAreas })}>
          {t('Use the suggested areas')}
        </Button>
      )}
      <ol>
        {areas.map((area, at) => (
          <li key={area.id} className="flex items-center border-line border-b py-0.5">
            {area.id === editing ? (
              <EditPlace area={area} reload={reload} onDone={() => setEditing(undefined)} />
            ) : (
              <>
                <Icon of={iconOfArea(area)} className="me-2.5 text-ink-2" />
                <b className="wrap-anywhere me-auto font-semibold">
                  <bdi>{area.name}</bdi>
                </b>
                <IconButton
                  icon={ArrowUp}
                  label={t('Move up')}
                  disabled={at === 0}
                  onClick={() => move(at, at - 1)}
                />
                <IconButton
                  icon={ArrowDown}
                  label={t('Move down')}
                  disabled={at === areas.length - 1}
                  onClick={() => move(at, at + 1)}
                />
                <IconButton icon={Pencil} label={t('Edit')} onClick={() => setEditing(area.id)} />
                <IconButton
                  icon={Trash2}
                  label={t('Delete')}
                  busy={isBusy(area.id)}
                  onClick={() => remove(area)}
                />
              </>
            )}
          </li>
        ))}
      </ol>
      <NewPlace reload={reload} />
    </Panel>
  );
}

function EditPlace({ area, reload, onDone }: Reload & { area: StorageArea; onDone: () => void }) {
  const { t } = useLang();
  const { run, isBusy } = useAction(reload);
  const [name, setName] = useState(area.name);
  const [icon, setIcon] = useState(area.icon || USUAL_ICON);

  async function save() {
    const before = { name: area.name, icon: area.icon || USUAL_ICON };
    const changes = changesOf(before, { name: name.trim(), icon });
    if (Object.keys(changes).length === 0) return onDone();
    const reply = await run({ key: 'save', send: () => updateStorageArea(area.id, changes) });
    if (reply?.ok) onDone();
  }

  return (
    <Form onSave={save} className="grid flex-1 grid-cols-1 gap-2 py-2">
      <TextField
        hideLabel
        label={t('Name')}
        maxLength={LONGEST_NAME}
        value={name}
        onChange={setName}
        input={{ autoFocus: true, onKeyDown: ({ key }) => key === 'Escape' && onDone() }}
      />
      <IconPicker value={icon} onChange={setIcon} />
      <Buttons>
        <Button kind="quiet" onClick={onDone}>
          {t('Cancel')}
        </Button>
        <Button type="submit" busy={isBusy()}>
          {t('Save')}
        </Button>
      </Buttons>
    </Form>
  );
}

function NewPlace({ reload }: Reload) {
  const { t } = useLang();
  const { run, isBusy } = useAction(reload);
  const [name, setName] = useState('');
  const [icon, setIcon] = useState(USUAL_ICON);

  async function add() {
    if (name.trim() === '') return;
    const reply = await run({ key: name.trim(), send: id => createStorageArea(name.trim(), icon, id) });
    if (reply?.ok) setName(typed => (typed === name ? '' : typed));
  }

  return (
    <Form onSave={add} className="mt-2 grid grid-cols-[minmax(0,1fr)_auto] gap-2">
      <TextField
        hideLabel
        label={t('New place, e.g. back shelf')}
        placeholder={t('New place, e.g. back shelf')}
        maxLength={LONGEST_NAME}
        value={name}
        onChange={setName}
      />
      <Button type="submit" icon={Plus} busy={isBusy()}>
        {t('Add')}
      </Button>
      <IconPicker value={icon} onChange={setIcon} />
    </Form>
  );
}

function IconPicker({ value, onChange }: { value: string; onChange: (key: string) => void }) {
  const { t } = useLang();
  return (
    <fieldset aria-label={t('Icon')} className="col-span-full grid max-w-92 grid-cols-6 gap-1.5">
      {areaIcons.map(({ key, drawing, name }) => (
        <button
          key={key}
          type="button"
          className="tv-chip justify-center"
          aria-label={t(name)}
          aria-pressed={key === value}
          onClick={() => onChange(key)}
        >
          <Icon of={drawing} />
        </button>
      ))}
    </fieldset>
  );
}
