import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import '../ui/styles.css';
import { deviceLanguage } from '../app/device/deviceLanguage';
import { ThemeProvider } from '../app/device/theme';
import { LanguageProvider } from '../i18n/language';
import { AppRouter, fetchFirstScreen } from './AppRouter';

// A screen whose code is here is drawn at once. What could not be fetched is asked for again when it is shown.
fetchFirstScreen().then(draw, draw);

function draw() {
  createRoot(document.getElementById('root')!).render(
    <StrictMode>
      <ThemeProvider>
        <LanguageProvider memory={deviceLanguage}>
          <AppRouter />
        </LanguageProvider>
      </ThemeProvider>
    </StrictMode>,
  );
}
