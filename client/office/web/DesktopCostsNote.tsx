import { useLang } from '../../i18n/language';
import { Note } from '../../ui/States';
import { useDesktopBranches } from './useDesktopBranches';

/** Beside figures with running costs in them: a shop's own computer keeps their kind, their tax and their voids. */
export function DesktopCostsNote() {
  const { t } = useLang();
  const branches = useDesktopBranches();
  if (!branches) return null;
  return (
    <Note tone="warn">
      {t(
        'The running costs of {branches} are booked on its own computer, which does not send their kind, their tax or their voids. For these figures open the report there.',
        { branches },
      )}
    </Note>
  );
}
