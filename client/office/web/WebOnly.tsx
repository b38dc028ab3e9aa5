import { Cloud } from 'lucide-react';
import type { ReactNode } from 'react';
import { isWebEdition } from '../../app/webAccount/webSession';
import { Empty } from '../../ui/States';

/** Off the cloud the notice stands in place of the children, which so never ask for anything. */
export function WebOnly({ notice, children }: { notice: string; children: ReactNode }) {
  return isWebEdition() ? children : <Empty icon={Cloud} title={notice} />;
}
