import { StrictMode } from 'react';
import { createRoot } from 'react-dom/client';
import { keepJordansTime } from '../../shared/shopClock';
import '../ui/styles.css';
import './phone.css';
import { deviceLanguage } from '../app/device/deviceLanguage';
import { ThemeProvider } from '../app/device/theme';
import { ErrorBoundary } from '../app/pages/ErrorBoundary';
import { registerManagerWorker } from '../app/push/subscription';
import { LanguageProvider } from '../i18n/language';
import { ManagerApp } from './ManagerApp';
import { HOME } from './session';

keepJordansTime();
if (`${location.pathname}/` === HOME) history.replaceState(null, '', HOME + location.search);

createRoot(document.getElementById('root')!).render(
  <StrictMode>
    <ThemeProvider>
      <LanguageProvider memory={deviceLanguage}>
        <ErrorBoundary>
          <ManagerApp />
        </ErrorBoundary>
      </LanguageProvider>
    </ThemeProvider>
  </StrictMode>,
);
registerManagerWorker();
