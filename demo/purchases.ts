import { DAY_MS, nowMs, setClock } from '../server/clock';
import { type Driver, inTransaction, type Transaction } from '../server/db/contract';
import { insertRow } from '../server/db/row';
import { readRunningCost } from '../server/expenses/bodies';
import { bookRunningCost } from '../server/expenses/operating';
import { startRecurringCost } from '../server/expenses/recurring';
import { localToday } from '../server/localDays';
import { readDelivery, readEnteredInvoice } from '../server/purchasing/bodies';
import { createOrder } from '../server/purchasing/drafts';
import { receiveDelivery } from '../server/purchasing/receive';
import { readCreditNote } from '../server/purchasing/returnLines';
import { returnToSupplier } from '../server/purchasing/returns';
import { declareItem } from '../server/stock/items';
import { addSupplier, normalizeSupplierBody } from '../server/suppliers/directory';
import { paySupplier, readSupplierPayment } from '../server/suppliers/payments';
import { addDaysYmd } from '../shared/days';

const SUPPLIERS = {
  roastery: { name: 'بن الشرق', phone: '0795550142', tax_registered: 1, tax_number: '4012345' },
  wholesaler: {
    name: 'مستودعات الوادي للمواد الغذائية',
    phone: '0785550177',
    tax_registered: 1,
    tax_number: '4067890',
  },
  greengrocer: { name: 'خضار أبو سامر', phone: '0775550190', opening_balance: 35 },
};

/** Name, unit and what one costs. */
const GOODS = {
  coffee: ['بن محمّص', 'كيلو', 13],
  cardamom: ['هيل مطحون', 'غرام', 0.024],
  cups: ['كاسات ورقية', 'حبة', 0.035],
  oranges: ['برتقال', 'كيلو', 0.85],
} as const;

const NO_DRAWER = { deviceId: '', replay: false, at: '' };

/** Five weeks of buying for the café: invoices, a return, orders that are still open, and running costs. */
export async function writePurchases(db: Driver): Promise<void> {
  if (await db.get("SELECT id FROM suppliers WHERE id = 'roastery'")) return;
  const today = nowMs();
  const daysAgo = (days: number) => setClock(() => today - days * DAY_MS);
  try {
    await inTransaction(db, async tx => {
      daysAgo(36);
      for (const [id, supplier] of Object.entries(SUPPLIERS))
        await addSupplier(tx, id, normalizeSupplierBody(supplier));
      await buy(tx, daysAgo);
      await bookCosts(tx);
    });
  } finally {
    setClock();
  }
}

async function buy(tx: Transaction, daysAgo: (days: number) => void): Promise<void> {
  let invoices = 0;
  async function order(
    supplier_id: keyof typeof SUPPLIERS,
    rise: number,
    goods: Partial<Record<keyof typeof GOODS, number>>,
  ) {
    const lines = [];
    for (const [key, quantity] of Object.entries(goods)) {
      const [name, unit, cost] = GOODS[key as keyof typeof GOODS];
      lines.push({
        inventory_id: (await declareItem(tx, { name, unit })).id,
        quantity,
        unit_cost: cost * rise,
      });
    }
    const paper = {
      invoice_no: String(2410 + 7 * ++invoices),
      invoice_date: localToday(),
      reference: `P-${invoices}`,
    };
    const invoice = {
      supplier_id,
      ...paper,
      tax_invoice: supplier_id !== 'greengrocer',
      tax_rate: 16,
      lines,
    };
    return (await createOrder(tx, readEnteredInvoice(invoice), { callerId: '', created_by: '' })).order;
  }
  const receive = (id: string, body = {}) => receiveDelivery(tx, id, readDelivery(body), NO_DRAWER);

  for (const [week, rise] of [1, 1, 1.04, 1.06, 1.1].entries()) {
    daysAgo(30 - 7 * week);
    await receive(
      (await order(week === 2 ? 'wholesaler' : 'roastery', rise, { coffee: 8, cardamom: 250 })).id,
    );
    await receive((await order('greengrocer', rise, { oranges: 20 })).id, { paid: true });
  }
  await paySupplier(tx, 'roastery', readSupplierPayment({ amount: 250, notes: 'شيك 1042' }), NO_DRAWER);

  daysAgo(1);
  const cups = await order('wholesaler', 1, { cups: 2000 });
  const { id, inventory_id } = cups.lines[0]!;
  await receive(cups.id, { lines: [{ id, quantity: 1500 }] });
  await insertRow(tx, 'inventory_packs', {
    id: 'cups-carton',
    inventory_id,
    name: 'كرتونة',
    base_qty: 500,
    is_default: 1,
  });
  daysAgo(0);
  await returnToSupplier(
    tx,
    readCreditNote({ credit_note_no: 'C-18', lines: [{ po_line_id: id, quantity: 100 }] }),
  );
  await order('roastery', 1.1, { coffee: 10 });
}

async function bookCosts(tx: Transaction): Promise<void> {
  const date = localToday();
  await startRecurringCost(
    tx,
    readRunningCost({
      name: 'اشتراك الإنترنت',
      category: 'internet',
      amount: 29,
      date: addDaysYmd(date, -31),
    }),
  );
  for (const cost of [
    { name: 'أسطوانات غاز', category: 'gas', amount: 48.72, tax_invoice: 1, tax_rate: 16 },
    { name: 'صيانة ماكينة القهوة', category: 'maintenance', amount: 35 },
  ]) {
    await bookRunningCost(tx, readRunningCost({ ...cost, date }), NO_DRAWER);
  }
}
