import { isOnlineTill } from '../../app/device/onlineTill';
import { hasPage } from '../../app/pages/addresses';
import { useBusinessType } from '../../app/shop/useBusinessType';
import { isWebEdition } from '../../app/webAccount/webSession';
import { useRights } from '../../office/useRights';
import { ReportCatalog } from './reports';
import { familiesOf, isReportVisible } from './visibility';

/** The reports that the person before the screen may open. An online till opens none. */
export function useVisibleReports() {
  const { features } = useBusinessType();
  const { may } = useRights();
  const reports = ReportCatalog.filter(
    report =>
      isReportVisible(report, { web: isWebEdition(), features, may }) &&
      hasPage(report.path) &&
      !isOnlineTill(),
  );
  return { reports, families: familiesOf(reports) };
}
