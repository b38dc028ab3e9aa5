import type { StockStatus } from '../../../shared/web/storageAreas';
import { phrase } from '../../i18n/language';
import type { Tone } from '../../ui/Badge';

/** `ink` colours a quantity: one that is enough stays plain. */
export const statusLooks: Record<StockStatus, { label: string; tone: Tone; ink?: string }> = {
  out: { label: phrase('Out of stock'), tone: 'bad', ink: 'tv-bad' },
  low: { label: phrase('Below reorder point'), tone: 'warn', ink: 'tv-warn' },
  ok: { label: phrase('Enough'), tone: 'ok' },
};
