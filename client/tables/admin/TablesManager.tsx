import './admin.css';
import { Armchair, List, Map as PlanIcon, WandSparkles } from 'lucide-react';
import { useState } from 'react';
import type { FloorTable } from '../../../shared/tables';
import { useLoad } from '../../app/useLoad';
import { useLang } from '../../i18n/language';
import { Loaded } from '../../office/Loaded';
import { useViewsSeveralBranches } from '../../office/web/useLocations';
import { Button } from '../../ui/Button';
import { ChoiceButtons } from '../../ui/ChoiceButtons';
import { Num } from '../../ui/Figures';
import { Page, Toolbar } from '../../ui/Page';
import { Note } from '../../ui/States';
import { zoneOf } from '../floorPlan';
import { FloorPlanEditor } from './FloorPlanEditor';
import { AddTableForm, TimerThresholds } from './forms';
import { GenerateTablesDialog } from './GenerateTablesDialog';
import { ALL_TABLES, PICK_A_BRANCH } from './requests';
import { TableList } from './TableList';
import { ZoneMenu } from './ZoneMenu';

/** No zone is called so: their names have no blanks around them. */
const ALL = ' ';

export function TablesManager() {
  const { t } = useLang();
  const load = useLoad<FloorTable[]>(ALL_TABLES);
  const severalBranches = useViewsSeveralBranches();
  const [generating, setGenerating] = useState(false);
  const [view, setView] = useState<'list' | 'plan'>('list');
  const [chosen, setChosen] = useState(ALL);

  const tables = load.data ?? [];
  const zones = [...new Set(tables.map(zoneOf))];
  const picked = zones.length > 1 && zones.includes(chosen) ? chosen : ALL;
  // Each zone has a plan of its own.
  const zone = view === 'plan' && picked === ALL ? (zones[0] ?? '') : picked;
  const within = (name: string) => tables.filter(table => name === ALL || zoneOf(table) === name);

  function zoneTab(name: string) {
    const busy = name === ALL ? 0 : within(name).filter(table => table.order).length;
    const label = (
      <>
        <bdi>{name === ALL ? t('All') : name || t('Main')}</bdi> · <Num>{within(name).length}</Num>{' '}
        {busy > 0 && <Num className="tv-warn">({busy})</Num>}
      </>
    );
    return { value: name, label, disabled: name === ALL && view === 'plan' };
  }

  return (
    <Page
      title={t('Tables')}
      icon={Armchair}
      description={t(
        'Define your dining tables here. The cashier opens orders on them from the table map; each table holds one open order until it is settled.',
      )}
      actions={
        view === 'list' && (
          <Button kind="primary" icon={WandSparkles} onClick={() => setGenerating(true)}>
            {t('Generate tables')}
          </Button>
        )
      }
    >
      {severalBranches && <Note tone="warn">{t(PICK_A_BRANCH)}</Note>}
      <Loaded of={load}>
        {() => (
          <>
            <Toolbar>
              {zones.length > 1 && (
                <ChoiceButtons
                  label={t('Zones')}
                  value={zone}
                  onChange={setChosen}
                  choices={[ALL, ...zones].map(zoneTab)}
                />
              )}
              {zones.length > 1 && zone !== ALL && (
                <ZoneMenu
                  key={zone}
                  zone={zone}
                  reload={load.refresh}
                  onRenamed={setChosen}
                  onDeleted={() => setChosen(ALL)}
                />
              )}
              <ChoiceButtons
                look="bar"
                className="ms-auto"
                label={t('View')}
                value={view}
                onChange={setView}
                choices={[
                  { value: 'list', label: t('Table list'), icon: List },
                  { value: 'plan', label: t('Floor plan'), icon: PlanIcon, disabled: tables.length === 0 },
                ]}
              />
            </Toolbar>
            {view === 'plan' ? (
              <FloorPlanEditor
                key={zone}
                tables={within(zone)}
                reload={load.refresh}
                onSaved={() => setView('list')}
              />
            ) : (
              <>
                <AddTableForm reload={load.refresh} />
                <TableList tables={tables} zone={zone === ALL ? undefined : zone} reload={load.refresh} />
                <TimerThresholds />
              </>
            )}
          </>
        )}
      </Loaded>
      {generating && <GenerateTablesDialog onDone={load.refresh} onClose={() => setGenerating(false)} />}
    </Page>
  );
}
