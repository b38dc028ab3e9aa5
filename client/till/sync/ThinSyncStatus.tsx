import { X } from 'lucide-react';
import { useCallback, useState } from 'react';
import { createPortal } from 'react-dom';
import type { QueuedNote, WebPushStatus } from '../../../shared/cloudLink';
import { readDevice, writeDevice } from '../../app/device/device';
import { ThinEngineLinkScreen } from '../../app/linking/ThinEngineLinkScreen';
import { usePolled } from '../../app/reading/usePolled';
import { IconButton } from '../../ui/Button';
import { classes } from '../../ui/classes';
import { Popover } from '../../ui/Popover';
import { ThinSyncPanel } from './ThinSyncPanel';
import { thinSyncState } from './thinSync';

const REFRESH_EVERY = 10_000;
const SEEN = 'tavlin_paid_void_seen';

/** In Arabic only, like the support that the cashier reads it out to. */
export function ThinSyncStatus({ variant = 'stack' }: { variant?: 'stack' | 'row' }) {
  const push = usePolled<WebPushStatus>('/api/web-push-settings', REFRESH_EVERY);
  const queued = usePolled<QueuedNote>('/api/mobile/push-queued', REFRESH_EVERY);
  const [linking, setLinking] = useState(false);
  const [seen, setSeen] = useState(() => Number(readDevice(SEEN)));

  const status: Partial<WebPushStatus> = push.data ?? {};
  const state = thinSyncState(status, queued.failed ? undefined : queued.data, seen);
  const { unpushed = 0, held = 0 } = status;

  const remember = useCallback((seq: number) => {
    writeDevice(SEEN, String(seq));
    setSeen(seq);
  }, []);

  async function refresh() {
    await Promise.all([push.refresh(), queued.refresh()]);
  }

  return (
    <>
      <Popover
        label="حالة المزامنة"
        className="w-96"
        trigger={
          <button
            type="button"
            data-tip="حالة المزامنة"
            className={classes(variant === 'stack' && 'tv-hbtn')}
            role={variant === 'row' ? 'menuitem' : undefined}
            onClick={refresh}
          >
            <i className={classes('my-1 size-3 rounded-full', state.dot)} />
            <span className="me-auto flex gap-1">
              مزامنة
              {unpushed > 0 && <b className="text-warn">{unpushed}</b>}
              {held > 0 && <b className="text-bad">{held}</b>}
            </span>
          </button>
        }
      >
        {close => (
          <ThinSyncPanel
            status={status}
            state={state}
            unreadable={push.failed ? push.error : ''}
            refresh={refresh}
            onPaidVoidSeen={remember}
            onClose={close}
            onRelink={() => {
              close();
              setLinking(true);
            }}
          />
        )}
      </Popover>
      {linking &&
        createPortal(
          <div className="fixed inset-0 z-(--z-question)">
            <IconButton
              icon={X}
              label="إغلاق"
              className="absolute start-2 top-2 z-1"
              onClick={() => setLinking(false)}
            />
            <ThinEngineLinkScreen onLinked={() => setLinking(false)} />
          </div>,
          document.body,
        )}
    </>
  );
}
