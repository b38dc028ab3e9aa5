import { useEffect, useRef } from 'react';
import { useBlocker } from 'react-router';
import { translate } from '../i18n/texts';
import { confirm } from './questions';

/**
 * Asks before unsaved work is lost: on the way to another page, and when the window is closed. A dialog with
 * a form calls `mayLeave` before it closes; a page that leaves right after saving calls `saved` first.
 */
export function useUnsavedGuard(unsaved: boolean) {
  const holds = useRef(unsaved);
  holds.current = unsaved;

  const blocker = useBlocker(() => holds.current);
  useEffect(() => {
    if (blocker.state !== 'blocked') return;
    askToLeave().then(leave => (leave ? blocker.proceed() : blocker.reset()));
  }, [blocker]);

  useEffect(() => {
    const warn = (event: BeforeUnloadEvent) => holds.current && event.preventDefault();
    addEventListener('beforeunload', warn);
    return () => removeEventListener('beforeunload', warn);
  }, []);

  return {
    mayLeave: async () => !holds.current || askToLeave(),
    saved: () => {
      holds.current = false;
    },
  };
}

function askToLeave(): Promise<boolean> {
  return confirm(translate('You have unsaved changes. Leave anyway?'), {
    title: translate('Discard changes?'),
    confirmText: translate('Leave'),
    danger: true,
  });
}
