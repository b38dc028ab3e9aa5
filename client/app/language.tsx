import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import { type Lang, translateTo, type Values } from '../i18n/texts';
import { api } from './api';
import { readDevice, writeDevice } from './device';

export { phrase, translate } from '../i18n/texts';

export type Translate = (source: string, values?: Values) => string;
export type LanguageContext = {
  lang: Lang;
  dir: 'rtl' | 'ltr';
  setLang: (lang: Lang) => void;
  toggleLang: () => void;
  t: Translate;
};

const LanguageValue = createContext<LanguageContext | null>(null);

export function LanguageProvider({ children }: { children: ReactNode }) {
  const [lang, setPageLang] = useState(() => showLanguage(readDevice('tavlin_lang') === 'en' ? 'en' : 'ar'));

  const value = useMemo<LanguageContext>(() => {
    function setLang(next: Lang) {
      setPageLang(showLanguage(next));
      writeDevice('tavlin_lang', next);
      // The public menu, the waiters and the kitchen ask the shop for its language.
      api.put('/api/business-settings/ui-language', { ui_language: next });
    }
    return {
      lang,
      dir: lang === 'ar' ? 'rtl' : 'ltr',
      setLang,
      toggleLang: () => setLang(lang === 'ar' ? 'en' : 'ar'),
      t: (source, values) => translateTo(lang, source, values),
    };
  }, [lang]);

  return <LanguageValue value={value}>{children}</LanguageValue>;
}

export function useLang(): LanguageContext {
  const value = useContext(LanguageValue);
  if (!value) throw new Error('useLang must be used within a LanguageProvider');
  return value;
}

// Before the screens draw: amounts and plain functions read the language from the page itself.
function showLanguage(lang: Lang): Lang {
  const page = document.documentElement;
  page.lang = lang;
  page.dir = lang === 'ar' ? 'rtl' : 'ltr';
  page.classList.toggle('lang-ar', lang === 'ar');
  return lang;
}
