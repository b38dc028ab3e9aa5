import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../i18n/ar/common';
import '../ui/styles.css';
import { LanguageProvider } from './language';
import { ThemeProvider } from './theme';

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <ThemeProvider>
      <LanguageProvider>{null}</LanguageProvider>
    </ThemeProvider>
  </StrictMode>,
);
