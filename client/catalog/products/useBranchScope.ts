import { useEffect, useState } from 'react';
import { isWebEdition } from '../../app/webSession';
import { fetchWebBranchScope, type WebBranchScope } from '../../office/web/branchCatalog';

export type BranchScope = Pick<WebBranchScope, 'scoped' | 'branchName'>;

const WHOLE_SHOP: BranchScope = { scoped: false, branchName: '' };

/** Whether the owner works inside one of several branches; missing until the web edition has been asked. */
export function useBranchScope(): BranchScope | undefined {
  const [scope, setScope] = useState(isWebEdition() ? undefined : WHOLE_SHOP);
  useEffect(() => {
    if (isWebEdition()) fetchWebBranchScope().then(reply => setScope(reply.ok ? reply.data : WHOLE_SHOP));
  }, []);
  return scope;
}
