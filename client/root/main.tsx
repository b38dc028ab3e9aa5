import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/styles.css';
import { deviceLanguage } from '../app/deviceLanguage';
import { ThemeProvider } from '../app/theme';
import { LanguageProvider } from '../i18n/language';
import { AppRouter } from './AppRouter';

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <ThemeProvider>
      <LanguageProvider memory={deviceLanguage}>
        <AppRouter />
      </LanguageProvider>
    </ThemeProvider>
  </StrictMode>,
);
