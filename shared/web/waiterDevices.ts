import type { DoneReply } from '../replies';

/** A waiter's tablet that reaches the business over the internet. */
export type LinkedTablet = {
  id: string;
  name: string;
  status: 'active' | 'unlinked';
  last_seen: string | null;
};

/** `GET /api/web/waiter-devices` */
export type LinkedTablets = {
  /** Whether this business can link tablets at all. */
  available: boolean;
  /** Whether the owner has turned waiter access on. */
  enabled: boolean;
  devices: LinkedTablet[];
};

/** `POST /api/web/waiter-devices/pair-link` */
export type PairingLinkRequest = { branch_id?: string };
export type PairingLink = { url: string; expires_at: string };

export const MOST_LINKED_TABLETS = 30;

/** `POST /api/web/waiter-device/pair`, from the tablet that opened the link */
export type TabletLinkRequest = { token: string; name: string };

/** `POST /api/web/waiter-device/session` */
export type WaiterDeviceSession = DoneReply & { device_id: string };
