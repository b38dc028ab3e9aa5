/** What became of one invoice or credit note at the national e-invoicing service. */
export type JoFotaraResult = {
  /** This attempt was accepted. A document that was filed before stays `sent` also when it is not. */
  ok: boolean;
  jofotara_status: 'sent' | 'pending' | 'disabled';
  jofotara_uuid: string;
  jofotara_qr: string;
  jofotara_invoice_number: string;
  jofotara_error: string;
};

/** `POST /api/jofotara/resend/:id`, `POST /api/jofotara/resend-return/:id` */
export type ResendReply = { success: boolean; jofotara: JoFotaraResult };

/** `POST /api/jofotara/test-connection` */
export type ConnectionTestReply = {
  ok: boolean;
  mode?: string;
  /** Test mode answered; nothing left the machine. */
  mock?: boolean;
  uuid?: string;
  error: string | null;
};

/** Nothing has left: the service cannot have the document. */
export const NOT_CONNECTED = 'No connection to the e-invoicing service.';

export const FILING_TIMED_OUT = 'Request timed out.';
export const FILING_CUT_OFF = 'The connection broke before the answer came.';

/** Stands before what the service says of a document once an earlier attempt got no answer. */
export const SENT_BEFORE = 'An earlier attempt got no answer, so the invoice may be filed. Now: ';

/** The document has left and no answer came: the service may have it. Only sending it again tells. */
export const isUnanswered = (jofotaraError: string | null): boolean =>
  jofotaraError === FILING_TIMED_OUT || jofotaraError === FILING_CUT_OFF;

/**
 * Whether the service may have a document that it refuses by now, most likely because it has it. Its sale can be taken
 * back when a manager knows that.
 */
export const mayBeFiled = ({
  jofotara_status,
  jofotara_error,
}: {
  jofotara_status: string | null;
  jofotara_error: string | null;
}): boolean =>
  jofotara_status !== 'sent' &&
  jofotara_status !== 'disabled' &&
  Boolean(jofotara_error?.startsWith(SENT_BEFORE));
