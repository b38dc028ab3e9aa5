import { type ReactNode, useState } from 'react';
import { LoadingTile } from '../pages/LoadingTile';
import { page } from '../pages/page';
import { shopSettings } from '../shop/shopSettings';
import { useStore } from '../store';
import { isWebEdition } from '../webAccount/webSession';

const BusinessTypePicker = page(() => import('../firstStart/BusinessTypePicker'), 'BusinessTypePicker');

/** A web account says once what kind of shop it is, because that decides what everyone sees. */
export const BusinessTypeGate = ({ children }: { children: ReactNode }) =>
  isWebEdition() ? <WebGate>{children}</WebGate> : children;

function WebGate({ children }: { children: ReactNode }) {
  const { value, failed } = useStore(shopSettings);
  const [isOpen, setOpen] = useState(false);
  // Where the server does not answer, everyone is let in, and is not asked later either.
  if (!isOpen && (value ? value.business_type : failed)) setOpen(true);
  if (isOpen) return children;
  return value ? <BusinessTypePicker onDone={shopSettings.reload} /> : <LoadingTile />;
}
