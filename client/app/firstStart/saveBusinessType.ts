import type { BusinessSettingsRequest } from '../../../shared/businessSettings';
import { type BusinessType, sellsGoods } from '../../../shared/businessTypes';
import type { MessageReply } from '../../../shared/replies';
import { api, type Reply } from '../api';

/** What kind of shop a new one is. Options such as "no sugar" come with one that prepares what it sells. */
export const saveBusinessType = (business_type: BusinessType): Promise<Reply<MessageReply>> =>
  api.put<MessageReply, BusinessSettingsRequest>('/api/business-settings', {
    business_type,
    modifiers_enabled: !sellsGoods(business_type),
  });
