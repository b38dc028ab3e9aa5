import { nowIso } from '../../server/clock';
import { db } from './database/handle';

export type SentMessage = {
  id: number;
  business_id: string | null;
  channel: 'email' | 'telegram' | 'push';
  recipient: string;
  message: object;
  sent_at: string;
};

/** Stands in for sending: the message is kept, and read at `/standin/sent`. */
export async function recordSent(
  channel: SentMessage['channel'],
  recipient: string,
  message: object,
): Promise<void> {
  await db.run(
    'INSERT INTO sent (business_id, channel, recipient, message, sent_at) VALUES (app_current_business(), ?, ?, ?, ?)',
    [channel, recipient, JSON.stringify(message), nowIso()],
  );
}
