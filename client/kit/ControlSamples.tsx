import {
  Armchair,
  Bike,
  Check,
  Clock,
  CreditCard,
  Pencil,
  Printer,
  ShoppingBag,
  ShoppingCart,
  Star,
  Trash2,
  Undo2,
  UserRound,
  Wallet,
  X,
} from 'lucide-react';
import { useState } from 'react';
import { Badge, Count } from '../ui/Badge';
import { Button, IconButton } from '../ui/Button';
import { Chip } from '../ui/Chip';
import { ChoiceButtons } from '../ui/ChoiceButtons';
import { Fig, Money, Num } from '../ui/Figures';
import { formatAmount, formatPercent, formatPhone } from '../ui/format';
import { NumberPad, PinPad } from '../ui/NumberPad';
import { Panel } from '../ui/Page';
import { Empty, LoadFailed, Loading, Note } from '../ui/States';
import { Tabs } from '../ui/Tabs';
import { Tile, Tiles } from '../ui/Tile';
import { Row, useSay } from './samples';

export function ControlSamples() {
  const say = useSay();
  const [starred, setStarred] = useState(true);
  return (
    <>
      <Panel title={say('Figures', 'الأرقام')}>
        <Row>
          <span className="text-3xl font-bold">
            <Money value={12.75} />
          </span>
          <Num>{formatAmount(-0.5)}</Num>
          <Num>{formatPercent(12.4)}</Num>
          <Num>{formatPhone('0795550142')}</Num>
          <span className="grid">
            {[1284.5, 12.75, -0.35].map(value => (
              <Fig key={value} width={9}>
                {formatAmount(value)}
              </Fig>
            ))}
          </span>
        </Row>
      </Panel>
      <Panel title={say('Buttons', 'الأزرار')}>
        <div className="grid gap-3">
          <Row>
            <Button kind="primary" icon={Check}>
              {say('Save', 'حفظ')}
            </Button>
            <Button icon={Printer}>{say('Print', 'طباعة')}</Button>
            <Button kind="quiet">{say('Cancel', 'إلغاء')}</Button>
            <Button kind="danger" icon={Trash2}>
              {say('Delete', 'حذف')}
            </Button>
            <Button kind="destroy">{say('Delete for good', 'حذف نهائي')}</Button>
            <Button kind="primary" disabled>
              {say('Disabled', 'معطّل')}
            </Button>
            <Button kind="primary" busy>
              {say('Saving…', 'جارٍ الحفظ…')}
            </Button>
            <Button icon={Star} pressed={starred} onClick={() => setStarred(!starred)}>
              {say('Favourite', 'مفضّل')}
            </Button>
          </Row>
          <Row>
            <IconButton icon={Pencil} label={say('Edit', 'تعديل')} />
            <IconButton icon={Printer} label={say('Print', 'طباعة')} kind={undefined} />
            <Button kind="primary" size="lg">
              {say('Send to kitchen', 'إرسال للمطبخ')}
            </Button>
            <Button kind="primary" size="xl">
              {say('Pay', 'ادفع')}
            </Button>
          </Row>
          <Row>
            <Badge tone="ok" icon={Check}>
              {say('Paid', 'مدفوع')}
            </Badge>
            <Badge tone="warn" icon={Clock}>
              {say('Awaiting payment', 'بانتظار الدفع')}
            </Badge>
            <Badge tone="bad" icon={X}>
              {say('Void', 'ملغى')}
            </Badge>
            <Badge tone="info" icon={Undo2}>
              {say('Refund', 'مرتجع')}
            </Badge>
            <Badge>{say('Sent', 'أُرسل')}</Badge>
            <Count>7</Count>
            <Count warn>5</Count>
          </Row>
        </div>
      </Panel>
      <ChoiceSamples />
      <div className="grid gap-6 lg:grid-cols-3">
        <PadSamples />
        <StateSamples />
      </div>
    </>
  );
}

function ChoiceSamples() {
  const say = useSay();
  const [type, setType] = useState('dine_in');
  const [status, setStatus] = useState('');
  const [tab, setTab] = useState('details');
  const [compare, setCompare] = useState(true);
  return (
    <Panel title={say('One of several', 'اختيار واحد من عدة')}>
      <div className="grid gap-3">
        <ChoiceButtons
          look="bar"
          label={say('Order type', 'نوع الطلب')}
          value={type}
          onChange={setType}
          choices={[
            { value: 'dine_in', label: say('Dine-in', 'صالة'), icon: Armchair },
            { value: 'takeaway', label: say('Takeaway', 'سفري'), icon: ShoppingBag },
            { value: 'delivery', label: say('Delivery', 'توصيل'), icon: Bike },
          ]}
        />
        <Row>
          <ChoiceButtons
            label={say('Status', 'الحالة')}
            value={status}
            onChange={setStatus}
            choices={[
              { value: '', label: say('All', 'الكل'), count: 1284 },
              { value: 'paid', label: say('Paid', 'مدفوعة'), count: 41 },
              { value: 'open', label: say('Open', 'معلّقة'), count: 7 },
            ]}
          />
          <Chip on={compare} onChange={setCompare} tip={say('With the period before', 'مع الفترة السابقة')}>
            {say('Compare', 'مقارنة')}
          </Chip>
        </Row>
        <Tabs
          label={say('Product', 'المنتج')}
          value={tab}
          onChange={setTab}
          tabs={[
            { value: 'details', label: say('Details', 'التفاصيل') },
            { value: 'recipe', label: say('Recipe', 'الوصفة') },
            { value: 'prices', label: say('Prices', 'الأسعار'), count: 3 },
          ]}
        >
          <p className="tv-quiet">{tab}</p>
        </Tabs>
      </div>
    </Panel>
  );
}

function PadSamples() {
  const say = useSay();
  const [pin, setPin] = useState('12');
  const [amount, setAmount] = useState('20');
  const [error, setError] = useState('');
  return (
    <>
      <Panel title={say('PIN', 'الرقم السري')}>
        <div className="grid justify-items-center gap-2">
          <PinPad
            pin={pin}
            onChange={setPin}
            error={error}
            onEnter={() => setError(say('Incorrect PIN.', 'الرقم غير صحيح.'))}
          />
        </div>
      </Panel>
      <Panel
        title={say('Amount', 'المبلغ')}
        extra={<Num className="text-3xl font-bold">{amount || '0'}</Num>}
      >
        <NumberPad value={amount} onChange={setAmount} />
        <Tiles className="mt-4">
          <Tile icon={Wallet} color="var(--ok)">
            {say('Cash', 'نقداً')}
          </Tile>
          <Tile icon={CreditCard} color="var(--info)">
            {say('Card', 'بطاقة')}
          </Tile>
          <Tile icon={UserRound} color="var(--warn)" disabled>
            {say('Credit', 'ذمم')}
          </Tile>
        </Tiles>
      </Panel>
    </>
  );
}

function StateSamples() {
  const say = useSay();
  return (
    <Panel title={say('States', 'الحالات')}>
      <div className="grid gap-3">
        <Empty
          icon={ShoppingCart}
          title={say('Cart is empty', 'السلة فارغة')}
          hint={say('Tap a product to add it', 'المس منتجاً لإضافته')}
        />
        <Loading rows={3} />
        <LoadFailed onRetry={() => {}} />
        <Note tone="warn">
          {say('A discount of 15% is over the limit.', 'الخصم')} <Num>15.0%</Num>
        </Note>
        <Note>{say('Prices include tax.', 'الأسعار تشمل الضريبة.')}</Note>
      </div>
    </Panel>
  );
}
