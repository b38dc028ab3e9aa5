import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/styles.css';
import { deviceLanguage } from '../app/device/deviceLanguage';
import { ThemeProvider } from '../app/device/theme';
import { NotifyProvider } from '../app/notices/NotifyProvider';
import { LanguageProvider } from '../i18n/language';
import { KitPage } from './KitPage';

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <ThemeProvider>
      <LanguageProvider memory={deviceLanguage}>
        <NotifyProvider>
          <main className="tv-main h-dvh">
            <KitPage />
          </main>
        </NotifyProvider>
      </LanguageProvider>
    </ThemeProvider>
  </StrictMode>,
);
