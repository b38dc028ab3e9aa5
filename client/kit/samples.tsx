import type { ReactNode } from 'react';
import { useLang } from '../i18n/language';

/** The samples' own texts, which no dictionary needs. */
export function useSay() {
  const { lang } = useLang();
  return (english: string, arabic: string) => (lang === 'ar' ? arabic : english);
}

export function Row({ children }: { children: ReactNode }) {
  return <div className="flex flex-wrap items-center gap-3">{children}</div>;
}
