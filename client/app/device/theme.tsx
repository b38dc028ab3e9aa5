import { createContext, type ReactNode, use, useMemo, useState } from 'react';
import { readDevice, writeDevice } from './device';

type Theme = 'dark' | 'light';
type ThemeContext = { theme: Theme; setTheme: (theme: Theme) => void; toggleTheme: () => void };

const ThemeValue = createContext<ThemeContext | null>(null);

export function ThemeProvider({ children }: { children: ReactNode }) {
  const [theme, setPageTheme] = useState(() =>
    applyThemeClass(readDevice('tavlin_theme') === 'light' ? 'light' : 'dark'),
  );

  const value = useMemo<ThemeContext>(() => {
    function setTheme(next: Theme) {
      setPageTheme(applyThemeClass(next));
      writeDevice('tavlin_theme', next);
    }
    return { theme, setTheme, toggleTheme: () => setTheme(theme === 'dark' ? 'light' : 'dark') };
  }, [theme]);

  return <ThemeValue value={value}>{children}</ThemeValue>;
}

export function useTheme(): ThemeContext {
  const value = use(ThemeValue);
  if (!value) throw new Error('useTheme must be used within a ThemeProvider');
  return value;
}

function applyThemeClass(theme: Theme): Theme {
  // The waiters' tablets keep a theme of their own.
  if (!location.pathname.startsWith('/waiter')) {
    document.documentElement.classList.toggle('theme-light', theme === 'light');
  }
  return theme;
}
