import type { DeviceSession } from '../../../shared/cloudLink';
import { api, type Reply } from '../api';
import { readDevice, writeDevice } from '../device/device';
import { createStore } from '../store';

/** Why the cloud does not take this online till as one of the business's devices. */
export type SessionFault = {
  reason: 'offline' | 'unlinked' | 'feature_off' | 'disabled';
  /** In Arabic, as the link screen shows it. */
  message: string;
};
type DeviceSessionResult = { ok: true; session: DeviceSession } | ({ ok: false } & SessionFault);

const TILL_LINKED = 'tavlin_till_linked';
const isTillLinked = (): boolean => readDevice(TILL_LINKED) === '1';
const markTillLinked = (): void => writeDevice(TILL_LINKED, '1');

let running: Promise<DeviceSessionResult> | undefined;

/** With the token of a new link the cloud starts the session; without one it tells how the session stands. */
export function probeDeviceSession(token?: string): Promise<DeviceSessionResult> {
  if (token) return probe({ authorization: `Bearer ${token}` });
  running ??= probe().finally(() => {
    running = undefined;
  });
  return running;
}

async function probe(headers?: Record<string, string>): Promise<DeviceSessionResult> {
  const reply = await api.post<DeviceSession | undefined>('/api/web/device-session', {}, { headers });
  if (reply.ok && reply.data?.business_id) {
    markTillLinked();
    return { ok: true, session: reply.data };
  }
  return { ok: false, ...faultOf(reply) };
}

function faultOf(reply: Reply): SessionFault {
  const { status } = reply;
  const { error, reason, message } = (reply.data ?? {}) as Record<string, unknown>;
  if (status === 0) {
    return { reason: 'offline', message: 'لا يوجد اتصال بالسحابة. سيُعاد المحاولة تلقائياً.' };
  }
  if (status >= 200 && status < 300) {
    return { reason: 'unlinked', message: 'تعذّر قراءة جلسة الجهاز. أعد ربط الجهاز.' };
  }
  if (status === 403 && error === 'online_till_disabled') {
    return {
      reason: 'feature_off',
      message: message ? String(message) : 'الكاشير السحابي غير مفعّل لهذا الحساب.',
    };
  }
  if (status !== 401) return { reason: 'offline', message: 'الخدمة غير متاحة مؤقتاً. سيُعاد المحاولة.' };
  if (reason === 'device_disabled') {
    return { reason: 'disabled', message: 'هذا الجهاز موقوف. تواصل مع مزوّد الخدمة لإعادة تفعيله.' };
  }
  if (reason === 'token_superseded') {
    return {
      reason: 'disabled',
      message: 'تم ربط هذا الجهاز من جديد في مكان آخر، فانتهت صلاحية هذه النسخة. أعد الربط.',
    };
  }
  return {
    reason: 'unlinked',
    message: isTillLinked() ? 'انتهت صلاحية ربط هذا الجهاز. أعد الربط ببيانات المالك.' : '',
  };
}

/** Set once the cloud has refused the session; a new link loads the page anew. */
export const lostSession = createStore<SessionFault | null>(null);

/** Whether the session is fine; a lost connection does not count against it. */
export async function recheckDeviceSession(): Promise<boolean> {
  const result = await probeDeviceSession();
  if (result.ok) return true;
  const { reason, message } = result;
  if (reason !== 'offline') lostSession.set({ reason, message });
  return false;
}
