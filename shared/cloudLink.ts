/** What has not reached the cloud's books. Held and archived envelopes need someone who can read the reason. */
export type LedgerBacklog = {
  unpushed: number;
  held: number;
  held_kind: string;
  held_reason: string;
  archived: number;
  archived_kind: string;
  archived_reason: string;
  oldest_at: string;
};

type Counts = Omit<LedgerBacklog, 'oldest_at'>;

/** GET /web-push-settings */
export type WebPushStatus = Counts & {
  web_push_url: string;
  web_push_enabled: number;
  web_push_token_set: boolean;
  web_push_last_at: string;
  web_push_last_error: string;
  /** Set after a failed link too; whether the cloud knows this device is told by `token_device_id`. */
  device_id: string;
  token_device_id: string;
  web_backfill_last_at: string;
  web_backfill_last_error: string;
};

/** POST /web-push-settings/push */
export type WebPushReply = Counts & {
  success: true;
  last_at: string;
  last_error: string;
  backfill_last_at: string;
  backfill_last_error: string;
};

/** One action of a till on its way to the cloud. */
export type PushedEnvelope = {
  seq: number;
  kind: string;
  event_id: string;
  order_id: string | null;
  order_seq: number | null;
  payload: unknown;
  sold_at: string | null;
};

export type LedgerPushResult = {
  kind: string;
  event_id: string;
  status: 'ok' | 'duplicate' | 'rejected' | 'error';
  /** The cloud has it in its inbox and has not booked it yet. */
  queued?: boolean;
  http?: number;
  reason?: string;
};
