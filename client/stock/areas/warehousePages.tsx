import type { ComponentType } from 'react';
import { useLang } from '../../i18n/language';
import { WebOnly } from '../../office/web/WebOnly';
import { ReorderList } from './ReorderList';
import { StorageAreas } from './StorageAreasPage';

function OnTheWeb({ page: Shown }: { page: ComponentType }) {
  const { t } = useLang();
  return (
    <WebOnly notice={t('Storage areas are available in the web back office.')}>
      <Shown />
    </WebOnly>
  );
}

export const StorageAreasPage = () => <OnTheWeb page={StorageAreas} />;
export const ReorderListPage = () => <OnTheWeb page={ReorderList} />;
