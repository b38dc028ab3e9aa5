import { createContext, type ReactNode, use, useMemo, useState } from 'react';
import { type Lang, translateTo, type Values } from './texts';

export { phrase, translate } from './texts';

export type Translate = (source: string, values?: Values) => string;
type LanguageContext = {
  lang: Lang;
  dir: 'rtl' | 'ltr';
  setLang: (lang: Lang) => void;
  toggleLang: () => void;
  t: Translate;
};

const LanguageValue = createContext<LanguageContext | null>(null);

/** Where the choice of language is remembered. */
export type LanguageMemory = { read(): Lang; write(lang: Lang): void };

export function LanguageProvider({ memory, children }: { memory: LanguageMemory; children: ReactNode }) {
  const [lang, setPageLang] = useState(() => showLanguage(memory.read()));

  const value = useMemo<LanguageContext>(() => {
    function setLang(next: Lang) {
      setPageLang(showLanguage(next));
      memory.write(next);
    }
    return {
      lang,
      dir: lang === 'ar' ? 'rtl' : 'ltr',
      setLang,
      toggleLang: () => setLang(lang === 'ar' ? 'en' : 'ar'),
      t: (source, values) => translateTo(lang, source, values),
    };
  }, [lang, memory]);

  return <LanguageValue value={value}>{children}</LanguageValue>;
}

export function useLang(): LanguageContext {
  const value = use(LanguageValue);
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
