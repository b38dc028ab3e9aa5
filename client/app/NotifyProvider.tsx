import { CircleCheck, CircleX, Info, TriangleAlert, X } from 'lucide-react';
import { type ReactNode, useEffect } from 'react';
import { IconButton } from '../ui/Button';
import { Icon } from '../ui/Icon';
import { useLang } from './language';
import { dismiss, type Notice, notices, notify } from './notices';
import { QuestionDialogs } from './QuestionDialogs';
import { cancelQuestions, confirm, prompt } from './questions';
import { useStore } from './store';

const service = { notify, confirm, prompt };

/** How every screen reports an outcome and asks a question; the same functions for the whole page. */
export const notifier = () => service;

export function NotifyProvider({ children }: { children: ReactNode }) {
  useEffect(() => {
    return () => {
      notices.set([]);
      cancelQuestions();
    };
  }, []);

  return (
    <>
      {children}
      <Notices />
      <QuestionDialogs />
    </>
  );
}

function Notices() {
  return (
    <div
      className="pointer-events-none fixed end-4 top-16 z-(--z-notice) grid w-[min(26rem,100%-2rem)] gap-2"
      role="status"
      aria-live="polite"
    >
      {useStore(notices).map(notice => (
        <NoticeCard key={notice.id} notice={notice} />
      ))}
    </div>
  );
}

const SIGNS = {
  success: { icon: CircleCheck, tone: 'tv-ok' },
  error: { icon: CircleX, tone: 'tv-bad' },
  warning: { icon: TriangleAlert, tone: 'tv-warn' },
  info: { icon: Info, tone: 'text-accent-text' },
};

function NoticeCard({ notice: { id, type, message, title } }: { notice: Notice }) {
  const { t } = useLang();
  const { icon, tone } = SIGNS[type];
  return (
    <div className="tv-notice pointer-events-auto w-full">
      <Icon of={icon} className={tone} />
      <div className="min-w-0 whitespace-pre-line wrap-anywhere">
        {title && (
          <b className="block">
            <bdi>{title}</bdi>
          </b>
        )}
        <bdi>{message}</bdi>
      </div>
      <IconButton icon={X} label={t('Dismiss')} onClick={() => dismiss(id)} />
    </div>
  );
}
