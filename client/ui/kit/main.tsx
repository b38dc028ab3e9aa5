import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../styles.css';
import { LanguageProvider } from '../../app/language';
import { NotifyProvider } from '../../app/NotifyProvider';
import { ThemeProvider } from '../../app/theme';
import { common } from '../../i18n/ar/common';
import { ui } from '../../i18n/ar/ui';
import { addTexts } from '../../i18n/texts';
import { KitPage } from './KitPage';

addTexts(common);
addTexts(ui);

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <ThemeProvider>
      <LanguageProvider>
        <NotifyProvider>
          <KitPage />
        </NotifyProvider>
      </LanguageProvider>
    </ThemeProvider>
  </StrictMode>,
);
