import { onTestFinished, vi } from 'vitest';
import { startEInvoiceService } from '../standins/einvoice/service';

export const SELLER = {
  jofotara_enabled: 1,
  jofotara_env: 'prod',
  jofotara_client_id: 'shop-17',
  jofotara_secret_key: 'k3y-of-the-shop',
  jofotara_seller_tin: '12345678',
  jofotara_income_sequence: '4455',
  jofotara_invoice_type: 'general',
};

/** The e-invoicing service that knows `SELLER`. A shop that is opened after this files with it. */
export async function openEInvoiceService() {
  const service = await startEInvoiceService({
    clientId: SELLER.jofotara_client_id,
    secretKey: SELLER.jofotara_secret_key,
  });
  vi.stubEnv('JOFOTARA_ENDPOINT', service.url);
  onTestFinished(async () => {
    vi.unstubAllEnvs();
    await service.stop();
  });
  return service;
}
