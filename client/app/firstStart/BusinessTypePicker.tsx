import { useState } from 'react';
import type { BusinessType } from '../../../shared/businessTypes';
import { OptionButton } from '../../ui/OptionCardGrid';
import { useSubmit } from '../attempts/useSubmit';
import { Failure, SignInFrame } from '../window/SignInFrame';
import { BUSINESS_ICONS } from './businessTypeChoices';
import { saveBusinessType } from './saveBusinessType';

// In Arabic only, like the web account's sign-in before it.
const WEB_BUSINESS_TYPE_CARDS = [
  {
    key: 'supermarket',
    title: 'سوبرماركت / بقالة',
    description: 'باركود ووزن، تتبّع صلاحية، جرد، موردون وديون',
  },
  { key: 'cafe', title: 'كوفي شوب', description: 'منيو ووصفات، عروض تلقائية، ورديات' },
  { key: 'restaurant', title: 'مطعم', description: 'طاولات، تصنيع، قنوات بيع وتوصيل' },
  {
    key: 'fastfood',
    title: 'وجبات سريعة',
    description: 'قنوات بيع وتوصيل، تصنيع، بيع سريع',
  },
] as const;

export function BusinessTypePicker({ onDone }: { onDone: () => void }) {
  const [chosen, setChosen] = useState('');
  const { submit, busy, error } = useSubmit((_, type: BusinessType) => saveBusinessType(type));

  async function choose(key: BusinessType) {
    setChosen(key);
    const reply = await submit(key);
    if (reply?.ok) onDone();
  }

  return (
    <SignInFrame arabic>
      <h1>ما نوع نشاط متجرك؟</h1>
      <p className="tv-quiet">نضبط الميزات المناسبة تلقائياً حسب اختيارك — ولتغييره لاحقاً تواصل معنا.</p>
      <div className="my-6 grid w-full gap-3">
        {WEB_BUSINESS_TYPE_CARDS.map(({ key, title, description }) => (
          <OptionButton
            key={key}
            icon={BUSINESS_ICONS[key]}
            label={busy && chosen === key ? `${title} …` : title}
            hint={description}
            disabled={busy}
            onClick={() => choose(key)}
          />
        ))}
      </div>
      <Failure>{error && 'تعذّر حفظ نوع النشاط. حاول مجدداً.'}</Failure>
    </SignInFrame>
  );
}
