import type { DoneReply } from './replies';

/* What waiters' tablets and kitchen screens have in common: how they are let in, and how they sign in. */

/** Whether these devices are let in, and where they find this machine, best first. */
export type DeviceAccessInfo = { enabled: boolean; port: number; addresses: string[]; urls: string[] };

/** `PUT /api/waiter/settings`, `PUT /api/kds/settings` */
export type DeviceSwitchRequest = { enabled: boolean };
export type DeviceSwitchReply = DoneReply & { enabled: boolean };

/** `POST /api/waiter/login`, `POST /api/kds/login` */
export type DeviceLoginRequest = { pin: string };

/** How devices and the desktop shell recognise the shop's server on a port. */
export type DevicePing = { ok: true; app: 'tavlin-pos' };
