import type { DoneReply } from './replies';

/** `day` 0 is Sunday. A closing time before the opening time is after midnight. */
export type OpeningDay = { day: number; open?: string; close?: string; closed?: true };

export const HOME_FULFILLMENT = ['both', 'pickup', 'delivery'] as const;

/** `PUT /api/menu/config` takes any part of it. */
export type MenuSettings = {
  enabled: boolean;
  slug: string;
  tagline: string;
  tagline_en: string;
  logo_url: string;
  cover_image: string;
  opening_hours: OpeningDay[];
  closed_now: boolean;
  self_order_enabled: boolean;
  waiter_call_enabled: boolean;
  accept_window_minutes: number;
  home_order_enabled: boolean;
  home_order_fulfillment: string;
  self_order_alert_seconds: number;
};

/** `PUT /api/menu/config`. Whether the menu was published with the change. */
export type MenuSavedReply = DoneReply & { version: number; published: boolean };

/** `POST /api/menu/publish` */
export type MenuPublishedReply = { published: true; version: number; published_at: string };

/** `GET /api/menu/slug-available`: the address as it would be stored; `reason` is empty when it will do. */
export type SlugReply = { slug: string; valid: boolean; reason: string };

/** `GET /api/menu/config` */
export type MenuConfigReply = MenuSettings & {
  version: number;
  published_at: string;
  last_publish_error: string;
  tables_enabled: boolean;
  cloud_sync_ready: boolean;
  publish_pending: boolean;
  menu_base_url: string;
};

type TableCode = { id: string; name: string; zone: string; url: string };

/** `GET /api/menu/tables-qr` */
export type TableCodesReply = { slug: string; base_url?: string; tables: TableCode[] };
