import { createBrowserRouter, RouterProvider } from 'react-router';
import { BusinessTypeGate } from './BusinessTypeGate';
import { OnScreenKeyboard } from './keyboard/OnScreenKeyboard';
import { ThinLinkGate } from './linking/ThinLinkGate';
import { routes } from './routes';
import { TabletPairingGate, TabletProvider } from './tablet';

const router = createBrowserRouter(routes);

/** The till and the back office. Each gate can hold back everything inside it. */
export function ShopApp() {
  return (
    <OnScreenKeyboard>
      <BusinessTypeGate>
        <TabletProvider>
          <TabletPairingGate>
            <ThinLinkGate>
              <RouterProvider router={router} />
            </ThinLinkGate>
          </TabletPairingGate>
        </TabletProvider>
      </BusinessTypeGate>
    </OnScreenKeyboard>
  );
}
