import {
  Armchair,
  ArrowLeftRight,
  Banknote,
  Bike,
  CalendarCheck,
  ClipboardCheck,
  ClipboardList,
  Clock,
  CreditCard,
  Languages,
  LogOut,
  Maximize,
  Moon,
  Plus,
  Search,
  Settings,
  ShoppingBag,
  Split,
  Wallet,
  Zap,
} from 'lucide-react';
import { Badge } from '../../../ui/Badge';
import { categoryTileAccent } from '../../../ui/categoryLook';
import { Icon } from '../../../ui/Icon';
import { Thumb } from '../../../ui/Thumb';
import { Btn, Choices, Dinars, Field, RowActions } from '../../kit/controls';
import { during } from '../../kit/motion';
import { CAPPUCCINO, CASHIER, CATEGORIES, PRODUCTS } from '../cafe';
import type { Now } from './moments';

const STARTS_AT = Date.UTC(2026, 8, 25, 10, 41, 30);
const shopTime = (options: Intl.DateTimeFormatOptions) =>
  new Intl.DateTimeFormat('ar-JO-u-nu-latn', { timeZone: 'UTC', ...options });
const TIME = shopTime({ hour: '2-digit', minute: '2-digit', second: '2-digit' });
const DAY = shopTime({ weekday: 'short', day: 'numeric', month: 'short' });

const BEST_SELLERS = [
  { ...CAPPUCCINO, sold: 21 },
  { ...PRODUCTS[1]!, sold: 14 },
  { ...PRODUCTS[0]!, sold: 9 },
];

export function MockTill(now: Now) {
  return (
    <div className="grid flex-1 grid-cols-[70%_30%] grid-rows-[4rem_1fr]">
      <MockTillHeader {...now} />
      <MockMenuPanel />
      <MockCart />
    </div>
  );
}

function MockTillHeader({ t, m }: Now) {
  const clock = STARTS_AT + Math.floor(t) * 1000;
  const hovered = (from: number, until: number) => (during(t, from, until) ? undefined : 'quiet');
  return (
    <header className="col-span-2 flex items-center gap-1 border-b border-line px-4">
      <span className="tv-mark">T</span>
      <b className="ms-2 me-auto text-lg">Tavlin</b>
      <span className="grid w-36 border-e border-line text-center leading-snug">
        <b>{TIME.format(clock)}</b>
        <small className="tv-faint">{DAY.format(clock)}</small>
      </span>
      <Btn kind="quiet" icon={Languages}>
        EN
      </Btn>
      <RowActions icons={[Moon]} />
      <span data-anchor="shiftBadge" className="mx-2">
        <Badge tone="ok" icon={Clock}>
          وردية <bdi>#12</bdi>
        </Badge>
      </span>
      <Btn anchor="hdrCash" kind={hovered(m.cashHover, m.cmOpen)} icon={ArrowLeftRight} />
      <Btn anchor="hdrClose" kind={hovered(m.closeHover, m.csOpen)} icon={ClipboardCheck} />
      <RowActions icons={[CalendarCheck, ClipboardList, Settings]} />
      <span className="flex items-center gap-2 border-s border-line px-3">
        <Thumb name={CASHIER} />
        <span className="grid leading-snug">
          <b>{CASHIER}</b>
          <small className="tv-faint">كاشير</small>
        </span>
      </span>
      <Btn kind="quiet" icon={LogOut} flip />
    </header>
  );
}

function MockMenuPanel() {
  return (
    <div className="grid content-start gap-4 bg-ground p-5">
      <div className="flex items-center gap-2">
        <span className="me-auto grid">
          <h2 className="text-xl font-bold">المنيو</h2>
          <small className="tv-faint">عدد العناصر المعروضة: {PRODUCTS.length}</small>
        </span>
        <Btn icon={Zap}>بند سريع</Btn>
        <Btn icon={Maximize}>نقطة بيع</Btn>
        <Field icon={Search} className="w-64" placeholder="بحث… (Ctrl+F)" />
      </div>
      <Choices choices={['الكل', ...CATEGORIES].map(name => [name])} />
      <b className="tv-with-icon tv-quiet">
        <Icon of={Zap} full /> إضافة سريعة — الأكثر مبيعاً
      </b>
      <div className="flex gap-2">
        {BEST_SELLERS.map(({ name, price, sold }) => (
          <span key={name} className="flex items-center gap-3 rounded-sm bg-card p-2 pe-3">
            <Thumb name={name} />
            <b>{name}</b>
            <Dinars value={price} />
            <Badge>
              <bdi>#{sold}</bdi>
            </Badge>
          </span>
        ))}
      </div>
      <div className="grid grid-cols-4 gap-3">
        {PRODUCTS.map(product => (
          <MockProductTile key={product.name} {...product} />
        ))}
      </div>
    </div>
  );
}

function MockProductTile({ name, desc, price }: typeof CAPPUCCINO) {
  const color = categoryTileAccent('', name);
  return (
    <div className="overflow-hidden rounded-sm bg-card">
      <b
        className="grid h-40 place-content-center text-4xl"
        style={{ color, background: `color-mix(in srgb, ${color} 16%, transparent)` }}
      >
        {name[0]}
      </b>
      <div className="grid gap-1 p-3">
        <b>{name}</b>
        <small className="tv-faint">{desc}</small>
        <span className="flex items-center justify-between">
          <Dinars value={price} className="text-lg font-bold" />
          <Btn icon={Plus} />
        </span>
      </div>
    </div>
  );
}

const METHODS = { نقداً: Banknote, بطاقة: CreditCard, محفظة: Wallet };

function MockCart() {
  return (
    <div className="flex flex-col gap-3 p-4">
      <h2 className="tv-with-icon text-lg font-bold">
        <Icon of={ShoppingBag} /> الطلب الحالي
      </h2>
      <span className="tv-label">نوع الطلب</span>
      <Choices
        bar
        choices={[
          ['صالة', Armchair],
          ['سفري', ShoppingBag],
          ['توصيل', Bike],
        ]}
      />
      <div className="tv-empty flex-1">
        <Icon of={ShoppingBag} />
        <b>السلة فارغة</b>
        <p>اضغط على منتج لإضافته</p>
      </div>
      <div className="grid grid-cols-2 gap-2">
        <Btn dim>خصم</Btn>
        <Btn dim>بدل خدمة</Btn>
      </div>
      <p className="tv-quiet flex justify-between">
        المجموع الفرعي <Dinars value={0} />
      </p>
      <b className="flex justify-between text-2xl">
        الإجمالي <Dinars value={0} />
      </b>
      <div className="grid grid-cols-3 gap-2">
        {Object.entries(METHODS).map(([name, icon]) => (
          <Btn key={name} icon={icon} className="tv-btn-lg" dim>
            {name}
          </Btn>
        ))}
        <Btn icon={Split} className="col-span-3" dim>
          دفع مختلط
        </Btn>
      </div>
    </div>
  );
}
