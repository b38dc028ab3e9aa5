import { Popover as Radix } from 'radix-ui';
import { type ReactElement, type ReactNode, use, useState } from 'react';
import { classes } from './classes';
import { LayerHost } from './Dialog';

type Props = {
  trigger: ReactElement;
  /** Its name for screen readers. */
  label: string;
  align?: 'start' | 'center' | 'end';
  /** `close` is for a content that is done once something was chosen. */
  children: ReactNode | ((close: () => void) => ReactNode);
  className?: string;
};

export function Popover({ trigger, label, align = 'start', children, className }: Props) {
  const [open, setOpen] = useState(false);
  const host = use(LayerHost);
  return (
    <Radix.Root open={open} onOpenChange={setOpen}>
      <Radix.Trigger asChild>{trigger}</Radix.Trigger>
      <Radix.Portal container={host}>
        <Radix.Content
          className={classes('tv-popover tv-floating', className)}
          aria-label={label}
          align={align}
          sideOffset={4}
          collisionPadding={8}
          onOpenAutoFocus={event => {
            const first =
              event.target instanceof HTMLElement && event.target.querySelector<HTMLElement>('[data-first]');
            if (!first) return;
            event.preventDefault();
            first.focus();
          }}
        >
          {typeof children === 'function' ? children(() => setOpen(false)) : children}
        </Radix.Content>
      </Radix.Portal>
    </Radix.Root>
  );
}
