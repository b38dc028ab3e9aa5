import { confirm } from '../../../app/notifier';
import { t } from '../../../i18n/language';

type Answers = { confirmText: string; cancelText: string };

/** Whoever goes back counts again, and can type at once: the next amount takes the place of the one in `field`. */
export async function confirmCount(field: string, doubt: string, answers: Answers): Promise<boolean> {
  const input = document.querySelector<HTMLInputElement>(field);
  input?.focus();
  const isMeant = await confirm(doubt, { title: t('Is the count right?'), ...answers, danger: true });
  if (!isMeant) input?.select();
  return isMeant;
}
