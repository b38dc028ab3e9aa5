/** `GET /api/web/push/vapid-key`; the key is in Base64url. */
export type PushKey = { enabled: boolean; key?: string };

/** `POST /api/web/push/subscribe` */
export type WebPushSubscription = { endpoint: string; keys?: Record<string, string>; user_agent: string };

/** `POST /api/web/push/unsubscribe` */
export type PushUnsubscribeRequest = Pick<WebPushSubscription, 'endpoint'>;

/** What the worker gets. An alert replaces the one of the same `tag`; `url` is the screen that it opens. */
export type AlertPush = { title?: string; body?: string; tag?: string; url?: string };
