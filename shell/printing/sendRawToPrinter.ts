import { sendOverTcp, type TcpOptions } from '../../server/printing/sendOverTcp';
import type { DesktopPrintResult } from '../../shared/desktopBridge';
import type { NetworkTarget } from '../platform/platform';

/** Straight to a network printer: through their drivers, jobs leave the queue as printed and no paper comes. */
export async function sendRawToPrinter(
  { ip, port }: NetworkTarget,
  job: Uint8Array,
  limits?: TcpOptions,
): Promise<DesktopPrintResult> {
  const outcome = await sendOverTcp(ip, port, job, limits);
  const { phase } = outcome;
  if (outcome.ok) return { success: true, phase, ...(outcome.lingered && { lingered: true }) };
  const reasons = {
    closed: 'tcp: printer closed the connection before the job finished',
    timeout: phase === 'connect' ? 'tcp-timeout (no answer)' : 'tcp-timeout (stopped accepting the job)',
    error: `tcp: ${outcome.error?.message}`,
  };
  return { success: false, reason: reasons[outcome.failure], phase };
}
