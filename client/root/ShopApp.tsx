import { createBrowserRouter, RouterProvider } from 'react-router';
import { BusinessTypeGate } from '../app/gates/BusinessTypeGate';
import { OnScreenKeyboard } from '../app/keyboard/OnScreenKeyboard';
import { ThinLinkGate } from '../app/linking/ThinLinkGate';
import { TabletPairingGate } from '../app/pairing/tablet';
import { routes } from './routes';

const router = createBrowserRouter(routes);

/** The till and the back office. Each gate can hold back everything inside it. */
export function ShopApp() {
  return (
    <OnScreenKeyboard>
      <BusinessTypeGate>
        <TabletPairingGate>
          <ThinLinkGate>
            <RouterProvider router={router} />
          </ThinLinkGate>
        </TabletPairingGate>
      </BusinessTypeGate>
    </OnScreenKeyboard>
  );
}
