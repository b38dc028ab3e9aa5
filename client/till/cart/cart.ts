import { type Discount, lineIsTaxable } from '../../../shared/money/lines';
import { channelPrice, modifiersTotal } from '../../../shared/money/prices';
import type { OrderType } from '../../../shared/orders/orderTypes';
import { createStore } from '../../app/store';
import type { Product } from '../product';
import { channelOrderType, type SalesChannel } from './channels';
import { type CartLine, type CartModifier, isPricedByChannel } from './line';
import {
  addCase,
  addProduct,
  addQuick,
  addWeighed,
  changeLine,
  type ProductChoice,
  setOptions,
  type Weighing,
  withCourse,
  withDiscount,
  withNote,
  withoutLine,
} from './lines';
import {
  type ActiveTable,
  addedSince,
  type DiscountApproval,
  type LoyaltyCustomer,
  newSale,
  type OrderDetails,
  type Sale,
} from './sale';
import { type CartTotals, cartTotals, type MoneyRules } from './totals';

/** Also what a sale carries that began before the shop's charge was known. */
const CHARGE_NOT_KNOWN: Discount = { type: 'percent', value: 0 };

const RULES_BEFORE_SETTINGS: MoneyRules = {
  promotions: [],
  pricesIncludeTax: false,
  taxRate: 0,
  serviceCharge: CHARGE_NOT_KNOWN,
  loyalty: { enabled: false, earnRate: 0, pointValue: 0, minRedeem: 0, maxPct: 100 },
};

type State = {
  sale: Sale;
  lastRemoved: CartLine | null;
  rules: MoneyRules;
  /** The active ones, as the server lists them. */
  channels: SalesChannel[];
  /** The cashier's choice; it lasts beyond the sale. '' is the default channel. */
  pickedChannelId: string;
  /** The moment for which the offers were last worked out. */
  now: Date;
};

/** All that a screen can read of the cart. It is made anew with every change, and never changed in place. */
export type CartView = Sale &
  CartTotals & {
    /** The lines that are not on an open bill yet. Only they are paid, sent and held. */
    liveItems: CartLine[];
    lastRemoved: CartLine | null;
    pricesIncludeTax: boolean;
    loyaltySettings: MoneyRules['loyalty'];
    /** Some running offer asks for a coupon. */
    couponOffersExist: boolean;
    channels: SalesChannel[];
    defaultChannelId: string;
    selectedChannelId: string;
    selectedChannel: SalesChannel | undefined;
    orderType: OrderType;
  };

export type Cart = ReturnType<typeof createCart>;
export type CartActions = Cart['actions'];

export function createCart() {
  const store = createStore<State>({
    sale: newSale(CHARGE_NOT_KNOWN),
    lastRemoved: null,
    rules: RULES_BEFORE_SETTINGS,
    channels: [],
    pickedChannelId: '',
    now: new Date(),
  });
  let shown: { state: State; view: CartView } | undefined;

  function view(): CartView {
    const state = store.get();
    if (shown?.state !== state) shown = { state, view: viewOf(state) };
    return shown!.view;
  }

  const change = (part: Partial<State>) => store.set(settled({ ...store.get(), ...part }));
  const changeSale = (part: Partial<Sale>) => change({ sale: { ...store.get().sale, ...part } });
  const changeItems = (edit: (items: CartLine[]) => CartLine[]) => {
    const { items } = store.get().sale;
    const edited = edit(items);
    if (edited !== items) changeSale({ items: edited });
  };
  const edit = (key: string, by: (line: CartLine) => CartLine) =>
    changeItems(items => changeLine(items, key, by));
  const startSale = (given: Partial<Sale> = {}) =>
    change({ sale: newSale(store.get().rules.serviceCharge, given), lastRemoved: null });

  const actions = {
    addToCart: (product: Product, choice?: ProductChoice) =>
      changeItems(items => addProduct(items, product, choice)),
    addWeighedItem: (product: Product, weight: number, weighing?: Weighing) =>
      changeItems(items => addWeighed(items, atChannelPrice(product, view()), weight, weighing)),
    addCaseItem: (product: Product) => changeItems(items => addCase(items, product)),
    addQuickItem: (name: string, price: number, quantity?: number) =>
      changeItems(items => addQuick(items, name, price, quantity)),

    removeFromCart(key: string) {
      const { sale } = store.get();
      const removed = sale.items.find(({ cartKey }) => cartKey === key);
      if (removed) change({ sale: { ...sale, items: withoutLine(sale.items, key) }, lastRemoved: removed });
    },
    /** Below 1 the line goes, and can be brought back. */
    updateQuantity(key: string, quantity: number) {
      if (!Number.isFinite(quantity)) return;
      if (quantity < 1) actions.removeFromCart(key);
      else edit(key, line => ({ ...line, quantity }));
    },
    updateItemModifiers: (key: string, modifiers: CartModifier[], price?: number) =>
      changeItems(items => setOptions(items, key, modifiers, price)),
    setItemDiscount: (key: string, discount: Discount) => edit(key, line => withDiscount(line, discount)),
    setItemNote: (key: string, text: string) => edit(key, line => withNote(line, text)),
    setItemCourse: (key: string, course: number) => edit(key, line => withCourse(line, course)),
    undoRemove() {
      const { sale, lastRemoved } = store.get();
      if (!lastRemoved) return;
      const isBack = sale.items.some(({ cartKey }) => cartKey === lastRemoved.cartKey);
      const items = isBack ? sale.items : [...sale.items, lastRemoved];
      change({ sale: { ...sale, items }, lastRemoved: null });
    },
    clearUndo: () => change({ lastRemoved: null }),

    /** Throws away what is new, and all that belonged to it. An open bill and its table stay in the cart. */
    clearCart() {
      const { items, activeTable } = store.get().sale;
      startSale({ items: items.filter(line => line.sent), activeTable });
    },
    /** Puts a customer's sale into the cart, in the place of what was there: a held one, or a table's bill. */
    restoreCart: (sale: Partial<Sale>) => startSale(sale),
    /**
     * The sale that `freeze` gave is booked or held: the cart belongs to the next customer, with whatever was
     * scanned since.
     */
    nextSale: (gone: Pick<CartView, 'items'>) =>
      startSale({ items: addedSince(gone.items, store.get().sale.items) }),
    /** The sale as it stands: for its request, its receipt and the kitchen, whatever happens in the cart after. */
    freeze(): CartView {
      const sale = view();
      return { ...sale, liveItems: sale.liveItems.map(withoutInlinePicture) };
    },
    dropSentLines: () => {
      const { sale } = store.get();
      change({ sale: { ...sale, items: sale.items.filter(line => !line.sent) }, lastRemoved: null });
    },

    setDiscount: (discount: Discount) => changeSale({ discount }),
    setServiceCharge: (serviceCharge: Discount) => changeSale({ serviceCharge }),
    setCouponCode: (couponCode: string) => changeSale({ couponCode }),
    /** Points are the customer's own: with another one none are used yet. */
    setLoyaltyCustomer: (loyaltyCustomer: LoyaltyCustomer | null) =>
      changeSale({ loyaltyCustomer, loyaltyPointsUsed: 0 }),
    setLoyaltyPointsUsed: (loyaltyPointsUsed: number) => changeSale({ loyaltyPointsUsed }),
    setDetails: (details: OrderDetails) => changeSale({ details }),
    setInvoiceName: (invoiceName: string) => changeSale({ invoiceName }),
    setDiscountApproval: (discountApproval: DiscountApproval | null) => changeSale({ discountApproval }),
    setOrderType: (pickedOrderType: OrderType) => changeSale({ pickedOrderType }),
    setActiveTable: (activeTable: ActiveTable | null) => changeSale({ activeTable }),

    /** For this sale and the coming ones; the lines take the channel's prices. */
    selectChannel: (id: string) =>
      change({ pickedChannelId: id, sale: { ...store.get().sale, ownChannelId: null } }),
    setChannels: (channels: SalesChannel[]) =>
      change({ channels: channels.filter(channel => channel.is_active) }),
    /** A sale that has begun keeps the service charge it began with. */
    setRules(part: Partial<MoneyRules>) {
      const { sale, rules } = store.get();
      const next = { ...rules, ...part };
      const untouched = sale.items.length === 0 || sale.serviceCharge === CHARGE_NOT_KNOWN;
      change({
        rules: next,
        sale: untouched ? { ...sale, serviceCharge: next.serviceCharge } : sale,
      });
    },
    /** Offers begin and end while the cart lies there. */
    lookAtClock: (now: Date) => change({ now }),
  };

  return { view, subscribe: store.subscribe, actions };
}

const channelOf = ({ channels, pickedChannelId, sale }: State) =>
  channels.find(({ id }) => id === sale.ownChannelId) ??
  channels.find(({ id }) => id === pickedChannelId) ??
  defaultOf(channels);

const defaultOf = (channels: SalesChannel[]) => channels.find(channel => channel.is_default);

const atChannelPrice = (product: Product, { selectedChannelId, defaultChannelId }: CartView): Product => ({
  ...product,
  price: channelPrice(product, selectedChannelId, defaultChannelId),
});

/** The catalog keeps small pictures as text. With every sale they would be stored again. */
const withoutInlinePicture = (line: CartLine): CartLine =>
  line.image?.startsWith('data:') ? { ...line, image: '' } : line;

/** Brings the lines into line with the channel's prices and with how the shop's prices are taxed. */
function settled(state: State): State {
  const channelId = channelOf(state)?.id;
  const defaultId = defaultOf(state.channels)?.id;
  let changed = false;
  const items = state.sale.items.map(line => {
    const settledLine = taxStamped(repriced(line, channelId, defaultId), state.rules.pricesIncludeTax);
    changed ||= settledLine !== line;
    return settledLine;
  });
  return changed ? { ...state, sale: { ...state.sale, items } } : state;
}

function repriced(line: CartLine, channelId: string | undefined, defaultId: string | undefined): CartLine {
  if (!isPricedByChannel(line)) return line;
  const { listPrice = line.basePrice, prices } = line;
  const basePrice = channelPrice({ price: listPrice, prices }, channelId, defaultId);
  if (basePrice === line.basePrice) return line;
  return { ...line, basePrice, price: basePrice + modifiersTotal(line.modifiers) };
}

function taxStamped(line: CartLine, pricesIncludeTax: boolean): CartLine {
  const inclusive = pricesIncludeTax && lineIsTaxable(line);
  if (line.sent || Boolean(line.price_includes_tax) === inclusive) return line;
  return { ...line, price_includes_tax: inclusive ? 1 : 0 };
}

function viewOf(state: State): CartView {
  const { sale, rules, lastRemoved, channels, now } = state;
  const liveItems = sale.items.some(line => line.sent) ? sale.items.filter(line => !line.sent) : sale.items;
  const selectedChannel = channelOf(state);
  const selectedChannelId = selectedChannel?.id ?? '';
  return {
    ...sale,
    ...cartTotals(liveItems, sale, rules, { now, channelId: selectedChannelId }),
    liveItems,
    lastRemoved,
    pricesIncludeTax: rules.pricesIncludeTax,
    loyaltySettings: rules.loyalty,
    couponOffersExist: rules.promotions.some(offer => offer.coupon_code.trim() !== ''),
    channels,
    defaultChannelId: defaultOf(channels)?.id ?? '',
    selectedChannelId,
    selectedChannel,
    orderType: orderTypeOf(sale, selectedChannel),
  };
}

/** A table eats in; an order to be fetched has its own type. */
function orderTypeOf({ activeTable, pickedOrderType }: Sale, channel: SalesChannel | undefined): OrderType {
  if (activeTable) {
    return activeTable.kind === 'pickup' ? (activeTable.orderType ?? channelOrderType(channel)) : 'dine_in';
  }
  return pickedOrderType ?? channelOrderType(channel);
}
