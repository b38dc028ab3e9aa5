import type { ReactElement } from 'react';
import type { WebSession } from '../../../shared/web/session';
import type { ReportRange } from '../../reports/range/useReportRange';
import type { MobileReportSpec } from './specs';
import { CustomersView } from './views/CustomersView';
import { DevicesView } from './views/DevicesView';
import { CashDrawerView, DailyView } from './views/days';
import { LossView } from './views/LossView';
import { ProfitProductsView, ProfitSummaryView } from './views/profit';
import { StaffView } from './views/StaffView';
import { SalesByView, SummaryView, TimeView } from './views/sales';

type Props = { spec: MobileReportSpec; answer: object; range: ReportRange; session: WebSession };

export function ReportBody({ spec, answer, range, session }: Props): ReactElement {
  switch (spec.kind) {
    case 'sales-by':
      return <SalesByView answer={answer} />;
    case 'summary':
      return <SummaryView answer={answer} />;
    case 'daily':
      return <DailyView answer={answer} session={session} />;
    case 'cash-drawer':
      return <CashDrawerView answer={answer} session={session} />;
    case 'staff':
      return <StaffView answer={answer} view={spec.view} />;
    case 'time':
      return <TimeView answer={answer} />;
    case 'loss':
      return <LossView answer={answer} view={spec.view} session={session} />;
    case 'customers':
      return <CustomersView answer={answer} view={spec.view} range={range} />;
    case 'profit':
      return spec.view === 'products' ? (
        <ProfitProductsView answer={answer} />
      ) : (
        <ProfitSummaryView answer={answer} session={session} />
      );
    case 'devices':
      return <DevicesView answer={answer} />;
  }
}
