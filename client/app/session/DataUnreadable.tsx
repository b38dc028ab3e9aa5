import type { RefusalFacts } from '../../../shared/refusals';
import { useLang } from '../../i18n/language';
import { ltr } from '../../ui/format';
import { SignInFrame } from '../SignInFrame';

export type Unreadable = RefusalFacts['data_unreadable'] & { error: string };

/** Every name that begins like the file's belongs to it. */
const nameOf = (file: string) => file.split(/[/\\]/).at(-1) ?? file;

/** In a shop's place whose file cannot be opened: what is wrong, and how a copy is put in place by hand. */
export function DataUnreadable({ file, backups, error }: Unreadable) {
  const { t } = useLang();
  const name = nameOf(file);
  const path = (text: string) => (
    <code dir="ltr" className="block rounded-md bg-well p-2 text-start text-sm break-all">
      {text}
    </code>
  );
  return (
    <SignInFrame>
      <h1>{t('The shop’s data can’t be opened')}</h1>
      <p className="tv-quiet">
        {t(
          'Make room on the disk if it is full, and restart the computer. If this page comes again, put a copy of the data in place. What was sold after it was made is missing in it:',
        )}
      </p>
      <ol className="my-4 grid w-full list-decimal gap-3 ps-6 text-start">
        <li>{t('Close the program.')}</li>
        <li>
          {t('Move every file whose name begins with {name} into another folder, and keep it:', {
            name: ltr(name),
          })}
          {path(file)}
        </li>
        <li>
          {t(
            'Copy the newest “pos-backup-…” from this folder to where that file was, and call the copy {name}:',
            {
              name: ltr(name),
            },
          )}
          {path(backups)}
        </li>
        <li>{t('Start the program again.')}</li>
      </ol>
      <div className="w-full" role="alert">
        <p className="tv-faint">{t('What the computer says:')}</p>
        {path(error)}
      </div>
    </SignInFrame>
  );
}
