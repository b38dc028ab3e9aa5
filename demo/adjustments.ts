import type { Business } from '../standins/cloud/businesses';

/** A few losses of the first branch, recorded through the owner's own routes so that the audit log has them too. */
export async function writeAdjustments(origin: string, { logins, branches }: Business): Promise<void> {
  let cookie = '';
  async function ask(path: string, body?: object) {
    const reply = await fetch(`${origin}/api/${path}`, {
      method: body ? 'POST' : 'GET',
      headers: { cookie, 'content-type': 'application/json' },
      body: JSON.stringify(body),
    });
    cookie = reply.headers.getSetCookie()[0]?.split(';')[0] ?? cookie;
    return reply.json();
  }

  await ask('web/login', logins.owner);
  await ask('web/switch-location', { location_id: branches[0] });
  const { documents } = await ask('web/adjustments/documents');
  if (documents?.length !== 0) return;
  const stock: { id: string; quantity: number }[] = await ask('inventory');
  const lines = stock
    .filter(({ quantity }) => quantity >= 10)
    .map(({ id, quantity }) => ({ inventory_id: id, delta: -Math.ceil(quantity / 25) }));
  const record = (reason: string, note: string, from: number, to: number) =>
    ask('web/adjustments', { reason, note, lines: lines.slice(from, to) });

  await record('damage', 'وقع الرف في المخزن', 0, 2);
  await record('expiry', 'جرد الثلاجة', 2, 3);
  const mistake = await record('loss', 'وُجدت لاحقاً خلف الباب', 3, 4);
  await ask(`web/adjustments/${mistake.id}/cancel`, {});
}
