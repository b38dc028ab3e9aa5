import { Coffee, Hamburger, ShoppingCart, UtensilsCrossed } from 'lucide-react';
import { useState } from 'react';
import { api } from './api';
import { OptionButton } from './OptionCardGrid';
import { SignInFrame } from './SignInFrame';
import { useSubmit } from './useSubmit';

// In Arabic only, like the web account's sign-in before it.
const WEB_BUSINESS_TYPE_CARDS = [
  {
    key: 'supermarket',
    icon: ShoppingCart,
    title: 'سوبرماركت / بقالة',
    description: 'باركود ووزن، تتبّع صلاحية، جرد، موردون وديون',
  },
  { key: 'cafe', icon: Coffee, title: 'كوفي شوب', description: 'منيو ووصفات، عروض تلقائية، ورديات' },
  { key: 'restaurant', icon: UtensilsCrossed, title: 'مطعم', description: 'طاولات، تصنيع، قنوات بيع وتوصيل' },
  {
    key: 'fastfood',
    icon: Hamburger,
    title: 'وجبات سريعة',
    description: 'قنوات بيع وتوصيل، تصنيع، بيع سريع',
  },
];

export function BusinessTypePicker({ onDone }: { onDone: () => void }) {
  const [chosen, setChosen] = useState('');
  const { submit, busy, error } = useSubmit((_, business_type: string) =>
    api.put('/api/business-settings', { business_type }),
  );

  async function choose(key: string) {
    setChosen(key);
    const reply = await submit(key);
    if (reply?.ok) onDone();
  }

  return (
    <SignInFrame dir="rtl">
      <h1>ما نوع نشاط متجرك؟</h1>
      <p className="tv-quiet">نضبط الميزات المناسبة تلقائياً حسب اختيارك — ولتغييره لاحقاً تواصل معنا.</p>
      <div className="my-6 grid w-full gap-3 sm:grid-cols-2">
        {WEB_BUSINESS_TYPE_CARDS.map(({ key, icon, title, description }) => (
          <OptionButton
            key={key}
            icon={icon}
            label={busy && chosen === key ? `${title} …` : title}
            hint={description}
            disabled={busy}
            onClick={() => choose(key)}
          />
        ))}
      </div>
      {error && (
        <p className="tv-bad" role="alert">
          تعذّر حفظ نوع النشاط. حاول مجدداً.
        </p>
      )}
    </SignInFrame>
  );
}
