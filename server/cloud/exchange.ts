import { parseJson } from '../../shared/json';
import { readFields, type Sent } from '../http/body';

/** After so many refusals a row or an envelope is no longer sent. */
export const MOST_ATTEMPTS = 50;
export const BATCH = 200;

type Exchange<Reply = Record<string, unknown>> = {
  /** 0: no answer came. */
  status: number;
  /** Empty after a success. */
  failure: string;
  /** Nobody has looked at what stands in it. */
  reply: Sent<Reply>;
};

/** Posts to the cloud and never throws. The time limit covers the reply's body too. */
export async function postToCloud<Reply = Record<string, unknown>>(
  url: string,
  bearer: string,
  body: unknown,
  limitMs = 20_000,
): Promise<Exchange<Reply>> {
  try {
    const answer = await fetch(url, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', ...(bearer && { Authorization: `Bearer ${bearer}` }) },
      body: JSON.stringify(body),
      signal: AbortSignal.timeout(limitMs),
    });
    // A success that is cut off has told nothing, and must not pass for an empty one.
    const text = answer.ok ? await answer.text() : await answer.text().catch(() => '');
    const failure = answer.ok ? '' : `HTTP ${answer.status} ${text.slice(0, 200)}`;
    return { status: answer.status, failure, reply: readFields<Reply>(parseJson(text)) };
  } catch (error) {
    return { status: 0, failure: networkFailure(error, bearer), reply: {} };
  }
}

/** Why a request got no answer. */
export function networkFailure(error: unknown, bearer: string): string {
  const { message, cause } = error as Error;
  const told = (cause as Error | undefined)?.message || message;
  // A key that no header can hold is quoted in the message.
  return recorded(bearer ? told.replaceAll(bearer, '…') : told);
}

/** A failure as it is stored. */
export const recorded = (message: string): string => message.slice(0, 300);

export const LINK_FAULTS = [401, 403, 408, 429];

/** A refused key, a busy or a broken cloud say nothing about what was sent, so they spend no attempt. */
export const blamesContent = (status: number): boolean => status < 500 && !LINK_FAULTS.includes(status);

/** SQL: `last_error` looks like a network's message. Earlier versions retired rows for those. */
export const WAS_TRANSPORT_FAULT =
  "(last_error IS NULL OR (last_error NOT LIKE '%/%' AND last_error NOT LIKE 'HTTP %'))";
