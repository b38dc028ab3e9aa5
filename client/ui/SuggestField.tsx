import { useId } from 'react';
import { TextField, type TextFieldProps } from './TextField';

const MOST_SUGGESTED = 20;

/** Any text, with known ones offered while it is typed. */
export function SuggestField({ suggestions, ...field }: TextFieldProps & { suggestions: readonly string[] }) {
  const listId = useId();
  const typed = field.value.trim().toLowerCase();
  const offered = suggestions.filter(text => text.toLowerCase().includes(typed)).slice(0, MOST_SUGGESTED);
  return (
    <>
      <TextField {...field} input={{ list: listId, autoComplete: 'off' }} />
      <datalist id={listId}>
        {[...new Set(offered)].map(text => (
          <option key={text} value={text} />
        ))}
      </datalist>
    </>
  );
}
