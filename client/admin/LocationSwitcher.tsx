import { Building2, Check, ChevronsUpDown, Store, Warehouse } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { Location } from '../../shared/web/locations';
import { notifier } from '../app/NotifyProvider';
import { mayLeavePage } from '../app/useUnsavedGuard';
import { phrase, useLang } from '../i18n/language';
import { fetchLocations, fetchWebSession, switchLocation } from '../office/web/locations';
import { Badge } from '../ui/Badge';
import { classes } from '../ui/classes';
import { Icon } from '../ui/Icon';
import { Popover } from '../ui/Popover';

const KINDS = {
  all: { icon: Building2, caption: phrase('All locations') },
  store: { icon: Store, caption: phrase('Branch') },
  warehouse: { icon: Warehouse, caption: phrase('Warehouse') },
};
const HEADINGS = [
  { type: 'store', title: phrase('Branches') },
  { type: 'warehouse', title: phrase('Warehouses') },
];

type Choice = { locations: Location[]; activeId: string };

/** Where the web account works: one branch, one warehouse, or all of them. */
export function LocationSwitcher() {
  const { t } = useLang();
  const [choice, setChoice] = useState<Choice>();
  const [switching, setSwitching] = useState(false);
  useEffect(() => void loadChoice().then(setChoice), []);

  const { locations = [], activeId = '' } = choice ?? {};
  if (choice && locations.length <= 1 && !activeId) return null;
  const active = locations.find(({ id }) => id === activeId);
  const { icon, caption } = KINDS[active?.type ?? 'all'];

  async function switchTo(id: string): Promise<boolean> {
    setSwitching(true);
    const reply = await switchLocation(id);
    if (reply.ok) return true;
    notifier().notify(reply.error, 'error');
    setSwitching(false);
    return false;
  }

  async function choose(id: string) {
    if (id !== activeId && (await mayLeavePage(() => switchTo(id)))) location.reload();
  }

  const trigger = (
    <button type="button" className="tv-place-switch" title={t('Active location')} disabled={switching}>
      <Icon of={icon} />
      <span>
        {active && <small>{t(caption)}</small>}
        <bdi>{switching ? '…' : (active?.name ?? t(caption))}</bdi>
      </span>
      <Icon of={ChevronsUpDown} />
    </button>
  );
  return (
    <Popover trigger={trigger} label={t('Active location')} className="tv-places">
      {close => {
        const row = (place?: Location) => (
          <PlaceRow
            key={place?.id}
            place={place}
            active={(place?.id ?? '') === activeId}
            onChoose={id => {
              close();
              choose(id);
            }}
          />
        );
        return (
          <>
            {row()}
            {HEADINGS.map(({ type, title }) => {
              const places = locations.filter(place => place.type === type);
              return (
                places.length > 0 && (
                  <section key={type}>
                    <h2>{t(title)}</h2>
                    {places.map(row)}
                  </section>
                )
              );
            })}
            {choice && locations.length === 0 && <p>{t('No locations yet.')}</p>}
          </>
        );
      }}
    </Popover>
  );
}

async function loadChoice(): Promise<Choice> {
  const [session, places] = await Promise.all([fetchWebSession(), fetchLocations()]);
  if (!session.ok || !places.ok) return { locations: [], activeId: '' };
  return { locations: places.data, activeId: session.data.branch_id ?? '' };
}

type RowProps = { place?: Location; active: boolean; onChoose: (id: string) => void };

function PlaceRow({ place, active, onChoose }: RowProps) {
  const { t } = useLang();
  const suspended = place?.status === 'suspended';
  return (
    <button
      type="button"
      className={classes(suspended && 'text-ink-3')}
      aria-current={active}
      onClick={() => onChoose(place?.id ?? '')}
    >
      <Icon of={KINDS[place?.type ?? 'all'].icon} />
      <bdi>{place?.name ?? t('All locations')}</bdi>
      {suspended && <Badge tone="warn">{t('Suspended')}</Badge>}
      {active && <Icon of={Check} className="ms-auto" />}
    </button>
  );
}
