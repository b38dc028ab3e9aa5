import { useState } from 'react';
import { TextField, type TextFieldProps } from '../ui/TextField';

type Props = Omit<TextFieldProps, 'value' | 'onChange'> & {
  stored: string;
  /** Gives whether it was saved; a refused text stays in the field. */
  onSave: (text: string) => Promise<boolean>;
  onType?: (text: string) => void;
};

/** Saves itself when it is left, and then shows what the server has made of the text. */
export function SavedField({ stored, onSave, onType, input, ...field }: Props) {
  const [typed, setTyped] = useState<string>();

  async function leave() {
    if (typed === undefined) return;
    if (typed === stored || (await onSave(typed))) setTyped(now => (now === typed ? undefined : now));
  }

  return (
    <TextField
      {...field}
      value={typed ?? stored}
      onChange={text => {
        setTyped(text);
        onType?.(text);
      }}
      onLeave={leave}
      input={{ ...input, onKeyUp: ({ key, currentTarget }) => key === 'Enter' && currentTarget.blur() }}
    />
  );
}
