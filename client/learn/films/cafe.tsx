// The café that the films are set in, and its products page.
import { FlaskConical, Pencil, Plus, Search, Trash2 } from 'lucide-react';
import type { CSSProperties } from 'react';
import { Page } from '../../ui/Page';
import { Thumb } from '../../ui/Thumb';
import { Btn, Check, Choices, Dinars, Field, PrimaryBtn, RowActions } from '../kit/controls';
import { Table } from '../kit/surfaces';

export const UNCATEGORIZED = 'غير مصنّف';
export const HOT = 'مشروبات ساخنة';
const [COLD, DESSERTS] = ['مشروبات باردة', 'حلويات'];
export const CATEGORIES = [UNCATEGORIZED, COLD, DESSERTS, HOT];

export const CAPPUCCINO = { name: 'كابتشينو', desc: 'إسبريسو مع حليب مرغّى', category: HOT, price: 2.5 };
export const PRODUCTS = [
  { name: 'موهيتو ليمون', desc: 'نعناع طازج وليمون وصودا', category: COLD, price: 3 },
  { name: 'آيس لاتيه', desc: 'إسبريسو مع حليب بارد وثلج', category: COLD, price: 3.25 },
  { name: 'تشيز كيك', desc: 'قطعة بصوص التوت', category: DESSERTS, price: 3.5 },
  CAPPUCCINO,
];

type Material = { name: string; unit: string };
export const [KILO, LITRE, PIECE] = ['كيلو', 'لتر', 'حبة'];
export const BEANS = { name: 'بن إسبريسو', unit: KILO };
export const MILK = { name: 'حليب كامل الدسم', unit: LITRE };
export const SUGAR = { name: 'سكر', unit: KILO };
export const CUPS = { name: 'كاسات ورقية', unit: PIECE };
export const LEMON = { name: 'ليمون', unit: KILO };
export const withUnit = ({ name, unit }: Material): string => `${name} (${unit})`;

export const CASHIER = 'ليلى';

type Props = { products?: typeof PRODUCTS; categories?: string[]; cappuccino?: CSSProperties };

export function ProductsPage({ products = PRODUCTS, categories = CATEGORIES, cappuccino }: Props) {
  const countOf = (name: string) => products.filter(({ category }) => category === name).length;
  const chips = [`الكل (${products.length})`, ...categories.map(name => `${name} (${countOf(name)})`)];
  return (
    <Page
      title="إدارة المنتجات"
      description="إدارة الأصناف والأسعار والفئات."
      actions={
        <PrimaryBtn anchor="addProduct" icon={Plus}>
          إضافة منتج
        </PrimaryBtn>
      }
    >
      <Field icon={Search} placeholder="بحث بالاسم أو الباركود…" className="w-[28rem]" />
      <Choices choices={chips.map(chip => [chip])} />
      <Table
        anchor="prodTable"
        columns={[<Check key="all" />, 'المنتج', 'الفئة', 'السعر', 'إجراءات']}
        rows={products.map(product => ({
          key: product.name,
          ...(product === CAPPUCCINO && { anchor: 'capRow', style: cappuccino }),
          cells: cellsOf(product),
        }))}
      />
    </Page>
  );
}

const cellsOf = (product: typeof CAPPUCCINO) => [
  <Check key="picked" />,
  <span key="name" className="flex items-center gap-3 py-1">
    <Thumb name={product.name} />
    <span className="grid">
      <b>{product.name}</b>
      <small className="tv-faint">{product.desc}</small>
    </span>
  </span>,
  product.category,
  <Dinars key="price" value={product.price} className="font-bold" />,
  <>
    <RowActions icons={[Pencil]} />
    <Btn anchor={product === CAPPUCCINO ? 'flaskCap' : undefined} kind="quiet" icon={FlaskConical} />
    <RowActions icons={[Trash2]} />
  </>,
];
