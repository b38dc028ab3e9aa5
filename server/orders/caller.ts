import type { Request } from 'express';
import type { Envelopes } from '../../shared/envelopes';
import type { Promotions } from '../../shared/money/promotions';
import type { WaiterSession } from '../access/deviceSessions';
import { kitchenQueueOwner, waiterSessionOf } from '../access/waiters';
import { publish } from '../eventBus';
import { readFields, readOptionalNumber } from '../http/body';
import { isOwnCall } from '../http/localApi';
import { type DrawerScope, isAcceptedReplay, shiftCtx } from '../shifts/scope';
import { type CappedDiscount, discountCeiling } from './discountCeiling';
import { offersOf } from './offers';

/** Who books a sale or a round, as far as the rules ask. The route makes it, and nothing behind it knows a request. */
export type Caller = {
  /** Null for the till. */
  waiter: WaiterSession | null;
  /** Who acts, by name; empty where nobody is signed in. */
  actor: string;
  /** The waiter's own tablet, which takes no money. */
  onTablet: boolean;
  drawer: DrawerScope;
  /** For whom the counter prints the kitchen's tickets; empty for the till, which prints its own. */
  paperFor: string;
  /** This server itself, for somebody whose request the cloud has accepted. */
  isServer: boolean;
  /** Somebody with the right to has let this through. */
  isApproved: boolean;
  /** See `discountCeiling`. */
  ceilingOf: (discount: CappedDiscount) => Promise<number>;
  /** Tells the screens of a hosted business; others have none that listen. */
  tellScreens: (orderId: string, tableId?: string | null) => void;
  /** What the till says of a sale or a round that it has booked, where the cloud repeats it. */
  till?: TillsWord;
  /**
   * What a till made of the bill, and of the other one to which dishes move, where the cloud repeats the change: by now
   * the cloud's settings may be others. Null for every other request, and for a till that does not say.
   */
  onTill: { total: number | null; toTotal: number | null };
};

type TillsWord = {
  /** A till of an earlier version does not say which offers it gave. */
  offers?: Promotions;
  /** What its lines cost the shop is on them. */
  knowsCosts: boolean;
  /** A merge: these lines have left the stock and reached the kitchen on another bill. */
  merged: boolean;
};

export function callerOf(req: Request): Caller {
  const waiter = waiterSessionOf(req);
  const paperFor = kitchenQueueOwner(req, waiter);
  return {
    waiter,
    actor: waiter?.name ?? req.employee?.name ?? '',
    onTablet: Boolean(req.waiter),
    drawer: shiftCtx(req),
    paperFor,
    isServer: isOwnCall(req),
    isApproved: Boolean(req.employee),
    ceilingOf: discount => discountCeiling(req, discount),
    tellScreens(id, tableId) {
      const { bid, branch } = req.ownerSession ?? {};
      publish(bid, 'orders', { branch, id });
      publish(bid, 'kds', { branch, id });
      if (paperFor) publish(bid, 'print-jobs', { branch, id });
      if (tableId) publish(bid, 'tables', { branch, id: tableId });
    },
    ...(isAcceptedReplay(req) && { till: tillsWord(req) }),
    onTill: totalsOnTill(req),
  };
}

function tillsWord(req: Request): TillsWord {
  const fields = readFields<Envelopes['round_add']>(req.body);
  return {
    ...(fields.applied_promotions !== undefined && { offers: offersOf(fields) }),
    knowsCosts: Boolean(req.ownerSession?.keepsStock),
    merged: fields.restock === false,
  };
}

function totalsOnTill(req: Request): Caller['onTill'] {
  if (!isAcceptedReplay(req)) return { total: null, toTotal: null };
  const { bill_total, to_bill_total } = readFields<Envelopes['line_move']>(req.body);
  return { total: readTotal(bill_total), toTotal: readTotal(to_bill_total) };
}

function readTotal(value: unknown): number | null {
  const total = readOptionalNumber(value);
  return total !== null && total >= 0 ? total : null;
}
