import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../i18n/ar/common';
import '../ui/styles.css';
import { AppRouter } from './AppRouter';
import { LanguageProvider } from './language';
import { ThemeProvider } from './theme';

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <ThemeProvider>
      <LanguageProvider>
        <AppRouter />
      </LanguageProvider>
    </ThemeProvider>
  </StrictMode>,
);
