import { type ReactNode, useEffect, useState } from 'react';
import type { BusinessSettings } from '../../shared/businessSettings';
import { api } from './api';
import { LoadingTile } from './LoadingTile';
import { page } from './page';
import { isWebEdition } from './webSession';

const BusinessTypePicker = page(() => import('./BusinessTypePicker'), 'BusinessTypePicker');

/** A web account says once what kind of shop it is, because that decides what everyone sees. */
export function BusinessTypeGate({ children }: { children: ReactNode }) {
  const [state, setState] = useState<'loading' | 'need' | 'ok'>(isWebEdition() ? 'loading' : 'ok');

  useEffect(() => {
    if (!isWebEdition()) return;
    let left = false;
    api.get<BusinessSettings | undefined>('/api/business-settings').then(reply => {
      const missing = reply.ok && reply.data && !reply.data.business_type;
      if (!left) setState(missing ? 'need' : 'ok');
    });
    return () => {
      left = true;
    };
  }, []);

  if (state === 'loading') return <LoadingTile />;
  return state === 'need' ? <BusinessTypePicker onDone={() => setState('ok')} /> : children;
}
