import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../styles.css';
import { LanguageProvider } from '../../app/language';
import { NotifyProvider } from '../../app/NotifyProvider';
import { ThemeProvider } from '../../app/theme';
import '../../i18n/ar/common';
import { KitPage } from './KitPage';
import { SamplePage } from './SamplePage';

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <ThemeProvider>
      <LanguageProvider>
        <NotifyProvider>
          <main className="tv-main h-dvh">{location.hash === '#page' ? <SamplePage /> : <KitPage />}</main>
        </NotifyProvider>
      </LanguageProvider>
    </ThemeProvider>
  </StrictMode>,
);
