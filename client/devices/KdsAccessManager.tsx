import { Check, ChefHat, Lock, Plus, TriangleAlert } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import type { DeviceAccessInfo } from '../../shared/deviceAccess';
import type { KdsScreen, KdsScreenRequest } from '../../shared/kitchen';
import { notifier } from '../app/NotifyProvider';
import { useLoad } from '../app/useLoad';
import { isWebEdition } from '../app/webSession';
import { useLang } from '../i18n/language';
import { allOf, Loaded } from '../office/Loaded';
import { SettingsCard } from '../office/SettingsCard';
import { Badge } from '../ui/Badge';
import { Button } from '../ui/Button';
import { Chip } from '../ui/Chip';
import { Form } from '../ui/Form';
import { Page } from '../ui/Page';
import { Note } from '../ui/States';
import { TextField } from '../ui/TextField';
import { tipProps } from '../ui/tips';
import { AccessSwitch, AddressCard } from './access';
import { AccountRow, DevicePinField, isDevicePin, useAccounts } from './accounts';

export function KdsAccessManager() {
  const { t } = useLang();
  const info = useLoad<DeviceAccessInfo>('/api/kds/info');
  const texts = {
    title: t('Kitchen display access'),
    description: t(
      'When on, a screen on this Wi-Fi can log in with a cashier PIN and watch kitchen tickets. It only ever views and bumps prep state — it can never sell or change an order.',
    ),
    enabled: t('Kitchen display enabled'),
    disabled: t('Kitchen display disabled'),
  };
  return (
    <Page
      title={t('Kitchen Display')}
      icon={ChefHat}
      description={t('Show live orders on a kitchen screen and bump them as they are prepared.')}
    >
      <Loaded of={info} failure={t('Could not load kitchen display info.')}>
        {({ enabled, urls }) => (
          <>
            <AccessSwitch
              icon={ChefHat}
              texts={texts}
              path="/api/kds/settings"
              enabled={enabled}
              reload={info.refresh}
            />
            {enabled && (
              <>
                <AddressCard
                  title={t('Open this address in the screen browser:')}
                  scanHint={t('Scan with the screen camera to open the kitchen display.')}
                  urls={urls}
                  steps={[
                    isWebEdition()
                      ? t('Connect the screen to the internet.')
                      : t('Put the screen on the SAME Wi-Fi as this computer.'),
                    t('Open the address above (or scan the QR).'),
                    t(
                      'The screen logs in once with its kitchen-screen PIN (below) — or a manager PIN to see every station.',
                    ),
                    t('Bind each category to a printer so its items route to a station.'),
                  ]}
                />
                <KitchenScreensPanel />
              </>
            )}
          </>
        )}
      </Loaded>
    </Page>
  );
}

const NEW_SCREEN = { name: '', pin: '', stations: [] as string[] };

function KitchenScreensPanel() {
  const { t } = useLang();
  const accounts = useAccounts<KdsScreen, KdsScreenRequest>('/api/kds/screens');
  const known = useLoad<string[]>('/api/kds/stations');
  const [draft, setDraft] = useState(NEW_SCREEN);

  async function add() {
    const name = draft.name.trim();
    if (name === '' || !isDevicePin(draft.pin) || draft.stations.length === 0) {
      return notifier().notify(t('Enter a name, a 4–8 digit PIN, and pick at least one station.'), 'error');
    }
    if (await accounts.add({ ...draft, name }, t('Kitchen screen added.'))) setDraft(NEW_SCREEN);
  }

  return (
    <SettingsCard
      icon={Lock}
      title={t('Kitchen screens (station lock)')}
      description={t(
        'Give each screen its own PIN and the stations it may see. A screen signed in with its PIN sees and bumps ONLY those stations — the server refuses everything else. Once a screen exists, ordinary cashier PINs no longer open the board; owner and manager PINs still see every station.',
      )}
    >
      <Loaded of={allOf({ screens: accounts.list, stations: known })}>
        {({ screens, stations }) => (
          <>
            {stations.length === 0 && (
              <Note tone="warn">
                {t('No stations yet — bind at least one category to a printer in Printing Settings first.')}{' '}
                <Link to="/admin/printing#departments" className="tv-link">
                  {t('Open Printing Settings')}
                </Link>
              </Note>
            )}
            {screens.length === 0 && (
              <Note>{t('No kitchen screens defined — every cashier PIN opens the full board.')}</Note>
            )}
            {screens.map(screen => (
              <AccountRow
                key={screen.id}
                account={screen}
                accounts={accounts}
                deleteQuestion={t('Delete the "{name}" screen? Its PIN stops working at once.', {
                  name: screen.name,
                })}
              >
                <StationChips
                  known={stations}
                  chosen={screen.stations}
                  onChange={edit =>
                    accounts.edit(screen.id, ({ stations }) => ({ stations: edit(stations) }))
                  }
                />
              </AccountRow>
            ))}
            <Form onSave={add} className="flex flex-wrap gap-2">
              <TextField
                label={t('Name')}
                hideLabel
                placeholder={t('Screen name (e.g. Kitchen, Barista)')}
                className="flex-1 basis-48"
                maxLength={40}
                value={draft.name}
                onChange={name => setDraft({ ...draft, name })}
              />
              <DevicePinField
                label={t('Screen PIN')}
                value={draft.pin}
                onChange={pin => setDraft({ ...draft, pin })}
              />
              <div className="flex basis-full flex-wrap items-center gap-2">
                {stations.length > 0 && <span className="tv-quiet">{t('Stations it shows:')}</span>}
                <StationChips
                  known={stations}
                  chosen={draft.stations}
                  onChange={edit => setDraft({ ...draft, stations: edit(draft.stations) })}
                />
                <Button
                  type="submit"
                  kind="primary"
                  className="ms-auto"
                  icon={Plus}
                  busy={accounts.isBusy('add')}
                  disabled={stations.length === 0}
                >
                  {t('Add screen')}
                </Button>
              </div>
            </Form>
          </>
        )}
      </Loaded>
    </SettingsCard>
  );
}

type ChipsProps = {
  known: string[];
  chosen: string[];
  onChange: (edit: (stations: string[]) => string[]) => void;
};

function StationChips({ known, chosen, onChange }: ChipsProps) {
  const { t } = useLang();
  return (
    <>
      {known.map(station => (
        <Chip
          key={station}
          on={chosen.includes(station)}
          icon={chosen.includes(station) ? Check : undefined}
          onChange={on =>
            onChange(stations => stations.filter(other => other !== station).concat(on ? station : []))
          }
        >
          <bdi>{station}</bdi>
        </Chip>
      ))}
      {chosen
        .filter(station => !known.includes(station))
        .map(station => (
          <span key={station} {...tipProps(t('This station no longer exists'))}>
            <Badge tone="bad" icon={TriangleAlert}>
              <bdi>{station}</bdi>
            </Badge>
          </span>
        ))}
    </>
  );
}
