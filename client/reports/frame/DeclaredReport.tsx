import type { ReactNode } from 'react';
import type { ReportQuery } from '../../../shared/reports/query';
import { t } from '../../i18n/language';
import { translateMessage } from '../../i18n/texts';
import { type LocationOfRow, useLocationOfRow } from '../../office/web/useLocations';
import { ReportTiles, type TileList } from '../figures/ReportTiles';
import { useReportRange } from '../range/useReportRange';
import { useReport } from '../useReport';
import { readAllRows } from './allRows';
import { ReportShell, type ReportShellProps } from './ReportShell';
import { type SectionList, Sections } from './Sections';
import { exportSheet, type ReportSheet } from './sheet';

type From<Reply, Part> = (reply: Reply, branchOf: LocationOfRow) => Part;

type Props<Reply> = Omit<ReportShellProps, 'state' | 'onRetry' | 'onExport' | 'range' | 'children'> & {
  path: string;
  /** What the page itself asks for; the period is added. */
  query?: ReportQuery;
  isEmpty: (reply: Reply) => boolean;
  tiles: From<Reply, TileList>;
  /** Between the tiles and the sections: a second row of tiles, a warning. */
  underTiles?: From<Reply, ReactNode>;
  sections: From<Reply, SectionList>;
  sheet?: From<Reply, ReportSheet>;
  /** Where a search may leave no row for the sheet. */
  hasRows?: (reply: Reply) => boolean;
  /** The server has listed only the first of the sheet's rows. */
  isCut?: (reply: Reply) => boolean;
  /** In place of `note`, where that depends on the reply. */
  noteOf?: (reply: Reply) => ReactNode;
};

/** In place of the figures, where a shop has nothing of what the report is about. */
type Unavailable = { unavailable?: true; reason?: string };

/** A report over the common period, from one request. */
export function DeclaredReport<Reply>({
  path,
  query,
  isEmpty,
  tiles,
  underTiles,
  sections,
  sheet,
  hasRows,
  isCut,
  noteOf,
  ...shell
}: Props<Reply>) {
  const range = useReportRange();
  const branchOf = useLocationOfRow();
  const asked = { ...query, ...range.query };
  const { data, state, refresh } = useReport<Reply & Unavailable>(path, {
    query: asked,
    isEmpty: reply => reply.unavailable || isEmpty(reply),
  });

  async function save(sheet: From<Reply, ReportSheet>) {
    const whole = data && isCut?.(data) ? await readAllRows<Reply>(path, asked) : data;
    if (whole) await exportSheet({ period: range, ...sheet(whole, branchOf) });
  }

  return (
    <ReportShell
      {...shell}
      {...(data && noteOf && { note: noteOf(data) })}
      {...(data?.unavailable && {
        emptyTitle: t('Not available on this installation'),
        emptyHint: translateMessage(data.reason ?? ''),
      })}
      range={range}
      state={state}
      onRetry={refresh}
      onExport={sheet && (() => save(sheet))}
      exportDisabled={data && hasRows?.(data) === false}
    >
      {data && state === 'ready' && (
        <>
          <ReportTiles tiles={tiles(data, branchOf)} />
          {underTiles?.(data, branchOf)}
          <Sections sections={sections(data, branchOf)} />
        </>
      )}
    </ReportShell>
  );
}
