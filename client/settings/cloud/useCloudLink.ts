import { useState } from 'react';
import { api, NO_ANSWER, type Refusal } from '../../app/api';
import { useSubmit } from '../../app/useSubmit';
import type { OutcomeProps } from '../business/Outcome';

export type Choice = { id: string; options: { id: string; name?: string }[] };
export type CloudLink = ReturnType<typeof useCloudLink>;

const choiceOf = (options: Choice['options']): Choice => ({ id: options[0]?.id ?? '', options });

/** The owner's login, and the shop and the branch that the cloud may ask for in turn. */
export function useCloudLink(onLinked: () => Promise<void>) {
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const [shop, setShop] = useState<Choice>();
  const [branch, setBranch] = useState<Choice>();
  const [outcome, setOutcome] = useState<OutcomeProps>();
  const fail = (text: string) => setOutcome({ ok: false, text });
  const { submit, busy } = useSubmit(() =>
    api.post<{ success?: boolean; business_name?: string; error?: string }>(
      '/api/web-push-settings/bootstrap',
      { email: email.trim(), password, business_id: shop?.id, branch_id: branch?.id },
      { failure: 'فشل الربط.' },
    ),
  );

  function forgetChoices() {
    setShop(undefined);
    setBranch(undefined);
  }

  function askOrFail({ choose_business, choose_branch }: Refusal, error: string) {
    if (Array.isArray(choose_business)) {
      setShop(choiceOf(choose_business));
      fail('هذا الحساب يملك أكثر من متجر — اختر متجر هذا الجهاز ثم أعد الربط.');
    } else if (Array.isArray(choose_branch)) {
      setBranch(choiceOf(choose_branch));
      fail('لهذا المتجر أكثر من فرع — اختر فرع هذا الجهاز ثم أعد الربط.');
    } else fail(error);
  }

  async function send() {
    if (!email.trim() || !password) return fail('أدخل بريد وكلمة مرور حساب المالك السحابي.');
    setOutcome(undefined);
    const reply = await submit();
    if (!reply) return;
    if (!reply.ok)
      return askOrFail(reply.data, reply.code === NO_ANSWER ? 'تعذّر الاتصال بالخادم المحلي.' : reply.error);
    const { success, business_name = '', error } = reply.data;
    if (!success) return fail(error || 'فشل الربط.');
    forgetChoices();
    setPassword('');
    setOutcome({ ok: true, text: `تم ربط هذا الجهاز بمتجر «${business_name}». المزامنة مُفعّلة.` });
    await onLinked();
  }

  return {
    email,
    password,
    shop,
    branch,
    outcome,
    busy,
    send,
    setPassword,
    clearOutcome: () => setOutcome(undefined),
    setEmail(typed: string) {
      setEmail(typed);
      forgetChoices();
    },
    chooseShop(id: string) {
      setShop(shop && { ...shop, id });
      setBranch(undefined);
    },
    chooseBranch: (id: string) => setBranch(branch && { ...branch, id }),
  };
}
