export type AssistantScope = { id: string; label_ar: string; label_en: string };

/** `GET /api/web/ai/status`; a server without a connector answers 404. */
export type AssistantStatus = { connector_url: string; scopes: AssistantScope[]; can_manage: boolean };

/** One connection of an assistant. Without a location it reaches all; a time is empty for never. */
export type AssistantGrant = {
  id: string;
  member_email: string;
  member_role: string;
  client_label: string;
  scopes: string[];
  location_id: string;
  location_name: string;
  last_used_at: string;
  revoked_at: string;
};

/** `GET /api/web/ai/grants` */
export type AssistantGrantsReply = { grants?: AssistantGrant[] };
