import { isWebEdition } from '../../app/webAccount/webSession';
import { CloudLinkCard } from './CloudLinkCard';
import { CloudSyncCard } from './CloudSyncCard';

/** The device's two links to the cloud. Whoever sets them up reads Arabic and the cloud's English field names. */
export function CloudCards() {
  return (
    <div dir="rtl" lang="ar" className="border-t border-line">
      {!isWebEdition() && <CloudLinkCard />}
      <CloudSyncCard />
    </div>
  );
}
