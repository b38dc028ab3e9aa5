import type { DeviceAccessInfo, DevicePing } from './deviceAccess';
import type { DoneReply } from './replies';

/**
 * `GET /api/tablet/session`: whether this is a paired second till, one that the shop doesn't know, or its own screen.
 */
export type TabletSession = { mode: 'local' | 'unpaired' } | { mode: 'tablet'; name: string };

/** `POST /api/tablet/pair` */
export type TabletPairingRequest = { code: string; name?: string };

export type TabletPairingReply = DoneReply & { device: { id: string; name: string } };

/** It pairs one tablet; `expires_in` counts seconds. */
export type PairingCode = { code: string; expires_in: number };

/** A cashier's tablet. The times are UTC as `YYYY-MM-DD HH:MM:SS`. */
export type PairedTablet = {
  id: string;
  name: string;
  created_at: string;
  last_seen_at: string | null;
  revoked: 0 | 1;
};

/** `PUT /api/tablet/devices/:id` */
export type TabletRenameRequest = { name: string };

/** `GET /api/tablet/info` */
export type TabletAccessInfo = Omit<DeviceAccessInfo, 'enabled'> & { devices: PairedTablet[] };

/** `GET /api/tablet/ping` */
export type TabletPing = DevicePing & { tablet: true };
