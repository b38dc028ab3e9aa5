import { type ComponentProps, createContext, type KeyboardEvent, type SubmitEvent, useState } from 'react';

/** True once someone tried to save: from then on fields also show what is missing. */
export const FormTried = createContext(false);

type Props = Omit<ComponentProps<'form'>, 'onSubmit'> & {
  /** Runs only when every field inside can be read; else the first faulty one gets the focus. */
  onSave: () => void;
};

export function Form({ onSave, children, ...rest }: Props) {
  const [tried, setTried] = useState(false);

  function save(event: SubmitEvent<HTMLFormElement>) {
    event.preventDefault();
    event.stopPropagation(); // a dialog's form sits inside the page's in React's tree
    const faulty = event.currentTarget.querySelector<HTMLElement>('[data-problem]');
    setTried(faulty !== null);
    if (faulty) faulty.focus();
    else onSave();
  }

  return (
    <form noValidate {...rest} onSubmit={save} onKeyDown={saveOnEnter}>
      <FormTried value={tried}>{children}</FormTried>
    </form>
  );
}

/** The on-screen keyboard's Enter is a made-up event, which browsers do not take as a submit. */
function saveOnEnter(event: KeyboardEvent<HTMLFormElement>) {
  const field = event.target;
  if (
    event.key !== 'Enter' ||
    event.defaultPrevented ||
    event.nativeEvent.isComposing ||
    !(field instanceof HTMLInputElement)
  )
    return;
  if (field.form !== event.currentTarget) return;
  event.preventDefault();
  event.currentTarget.requestSubmit();
}
