import { Store } from 'lucide-react';
import { useEffect, useState } from 'react';
import { useLang } from '../../i18n/language';
import { fetchBranches, fetchWebSession, switchToAllBranches } from '../../office/web/locations';
import { Button } from '../../ui/Button';
import { Icon } from '../../ui/Icon';
import { Note } from '../../ui/States';

/** The name of the branch that the figures are narrowed to; null for all of them. */
async function branchInScope(): Promise<string | null> {
  const [session, branches] = await Promise.all([fetchWebSession(), fetchBranches()]);
  const id = session.ok && session.data.branch_id;
  if (!id || !branches.ok) return null;
  return branches.data.find(branch => branch.id === id)?.name ?? id;
}

/** In the web edition: whose figures these are. */
export function BranchScopeBanner({ needsAllBranches }: { needsAllBranches?: boolean }) {
  const { t } = useLang();
  const [name, setName] = useState<string | null>();
  const [switching, setSwitching] = useState(false);
  useEffect(() => void branchInScope().then(setName), []);

  async function showAll() {
    setSwitching(true);
    if ((await switchToAllBranches()).ok) location.reload();
    else setSwitching(false);
  }

  if (name === undefined) return null;
  const scope = name === null ? t('Scope: all branches') : t('Scope: branch “{name}”', { name });
  if (name === null || !needsAllBranches) {
    return (
      <p className="tv-hint">
        <Icon of={Store} size="sm" />
        {scope}
      </p>
    );
  }
  return (
    <Note tone="warn" icon={Store}>
      <div className="flex flex-wrap items-center gap-3">
        <b>{scope}</b>
        {t('This report compares branches, so it needs the full scope.')}
        <Button busy={switching} onClick={showAll} data-print-hide>
          {t('Show all branches')}
        </Button>
      </div>
    </Note>
  );
}
