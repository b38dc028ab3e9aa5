import { DropdownMenu } from 'radix-ui';
import { Fragment, type ReactElement, use, useRef } from 'react';
import { useLang } from '../i18n/language';
import { classes } from './classes';
import { LayerHost } from './Dialog';
import { Icon, type LucideIcon } from './Icon';

type MenuItem = {
  label: string;
  onSelect: () => void;
  icon?: LucideIcon;
  tone?: 'warn' | 'bad';
  /** A line above it starts a new group. */
  line?: boolean;
};

type Props = {
  /** The button that opens it. */
  trigger: ReactElement;
  /** What is false is left out, so that conditions stand in the list itself. */
  items: (MenuItem | false | null | undefined)[];
  align?: 'start' | 'end';
  onOpenChange?: (open: boolean) => void;
};

export function Menu({ trigger, items, align = 'end', onOpenChange }: Props) {
  const { dir } = useLang();
  const host = use(LayerHost);
  const chosen = useRef<() => void>(undefined);

  // The action runs once the menu is gone and its button has the focus again: a dialog that it opens then
  // returns there.
  function closed() {
    const action = chosen.current;
    chosen.current = undefined;
    if (action) setTimeout(action);
  }

  return (
    <DropdownMenu.Root dir={dir} onOpenChange={onOpenChange}>
      <DropdownMenu.Trigger asChild>{trigger}</DropdownMenu.Trigger>
      <DropdownMenu.Portal container={host}>
        <DropdownMenu.Content
          className="tv-menu tv-floating"
          align={align}
          sideOffset={4}
          collisionPadding={8}
          onCloseAutoFocus={closed}
        >
          {items.map(
            item =>
              item && (
                <Fragment key={item.label}>
                  {item.line && <DropdownMenu.Separator />}
                  <DropdownMenu.Item
                    className={classes(item.tone && `tv-${item.tone}`)}
                    onSelect={() => {
                      chosen.current = item.onSelect;
                    }}
                  >
                    {item.icon && <Icon of={item.icon} />}
                    <span>{item.label}</span>
                  </DropdownMenu.Item>
                </Fragment>
              ),
          )}
        </DropdownMenu.Content>
      </DropdownMenu.Portal>
    </DropdownMenu.Root>
  );
}
