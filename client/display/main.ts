// The screen that faces the customer: a page of its own, always in Arabic, with nothing to press.
import {
  CUSTOMER_DISPLAY_CHANNEL,
  type CustomerDisplayPreview,
  type CustomerDisplaySnapshot,
} from '../../shared/customerDisplay';
import { desktopBridge } from '../app/device/desktop';
import { render } from './bill';
import { applyBrand } from './brand';
import { part } from './elements';

const BRAND_EVERY_MS = 60_000;

/** The browser's sign-in may work elsewhere than the till whose cart is shown here. */
const till = { location: '' };

applyBrand({});
render(null);
Object.assign(window, { __renderCustomerDisplay: render });

if (new URLSearchParams(location.search).get('preview') === '1') followPreview();
else {
  void pullBrand();
  setInterval(pullBrand, BRAND_EVERY_MS);
  const bridge = desktopBridge();
  if (bridge) bridge.onCustomerDisplayData(render);
  else followOtherWindow();
}

async function pullBrand(): Promise<void> {
  try {
    const headers = till.location ? { 'X-Shown-Location': till.location } : undefined;
    const answer = await fetch('/api/business-settings', { cache: 'no-store', headers });
    if (answer.ok) applyBrand(await answer.json());
  } catch {
    // The look stays as it is, and the next minute asks again.
  }
}

/** In the frame of the settings page. */
function followPreview(): void {
  addEventListener('message', ({ origin, data }: MessageEvent<CustomerDisplayPreview | null>) => {
    if (origin !== location.origin) return;
    if (data?.previewBrand) applyBrand(data.previewBrand);
    if (data?.cart) render(data.cart);
  });
}

/** In a plain browser the till is another window of it. */
function followOtherWindow(): void {
  part('hint').hidden = false;
  if (typeof BroadcastChannel === 'undefined') return;
  const channel = new BroadcastChannel(CUSTOMER_DISPLAY_CHANNEL);
  channel.onmessage = ({ data }) => data && typeof data === 'object' && !data.hello && follow(data);
  channel.postMessage({ hello: true });
}

function follow(snapshot: Partial<CustomerDisplaySnapshot>): void {
  render(snapshot);
  const { items = [], location = '' } = snapshot;
  // Pages of the back office have a cart too, and nothing in it.
  if (items.length === 0 || location === till.location) return;
  till.location = location;
  void pullBrand();
}
