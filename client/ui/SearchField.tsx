import { Search, X } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { useLang } from '../app/language';
import { classes } from './classes';
import { FieldButton } from './FieldButton';
import { Icon } from './Icon';

type Props = {
  /** The search in force. */
  value: string;
  onSearch: (text: string) => void;
  placeholder: string;
  /** How long after the last key the search starts; 0 for lists that are already here. */
  wait?: number;
  first?: boolean;
  className?: string;
};

export function SearchField({ value, onSearch, placeholder, wait = 300, first, className }: Props) {
  const { t } = useLang();
  const [text, setText] = useState(value);
  const [asked, setAsked] = useState(value);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const input = useRef<HTMLInputElement>(null);
  useEffect(() => () => clearTimeout(timer.current), []);

  // The screen set another search itself, for example by clearing all filters.
  if (value !== asked) {
    setAsked(value);
    setText(value);
  }

  function search(next: string) {
    clearTimeout(timer.current);
    const trimmed = next.trim();
    setAsked(trimmed);
    if (trimmed !== value) onSearch(trimmed);
  }

  function type(next: string) {
    setText(next);
    clearTimeout(timer.current);
    if (wait === 0) search(next);
    else timer.current = setTimeout(() => search(next), wait);
  }

  function clear() {
    setText('');
    search('');
    input.current?.focus();
  }

  return (
    <label className={classes('tv-input tv-find', className)}>
      <Icon of={Search} />
      <input
        ref={input}
        dir={text ? 'auto' : undefined}
        enterKeyHint="search"
        aria-label={placeholder}
        placeholder={placeholder}
        data-first={first ? '' : undefined}
        value={text}
        onChange={event => type(event.target.value)}
        onKeyDown={event => {
          if (event.key === 'Enter') search(text);
          if (event.key === 'Escape' && text !== '') {
            event.stopPropagation();
            clear();
          }
        }}
      />
      {text !== '' && <FieldButton icon={X} label={t('Clear')} onClick={clear} />}
    </label>
  );
}
