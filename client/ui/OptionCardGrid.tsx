import type { ComponentProps } from 'react';
import { classes } from './classes';
import { Icon, type LucideIcon } from './Icon';

/** A choice that needs a sentence of its own. */
export type OptionCard<Value extends string = string> = { value: Value; label: string; hint: string };

type GridProps<Value extends string> = {
  value?: Value;
  onChange: (value: Value) => void;
  options: readonly OptionCard<Value>[];
  columns?: number;
  size?: 'md' | 'lg';
  icons?: Partial<Record<Value, LucideIcon>>;
};

const COLUMNS: Record<number, string> = { 2: 'sm:grid-cols-2', 3: 'sm:grid-cols-3' };

export function OptionCardGrid<Value extends string>(props: GridProps<Value>) {
  const { value, onChange, options, columns = 2, size, icons } = props;
  return (
    <div className={classes('grid gap-3', COLUMNS[columns])}>
      {options.map(({ value: own, label, hint }) => (
        <OptionButton
          key={own}
          label={label}
          hint={hint}
          icon={icons?.[own]}
          size={size}
          aria-pressed={own === value}
          onClick={() => onChange(own)}
        />
      ))}
    </div>
  );
}

const SPACING = { sm: 'min-h-10 gap-2.5 px-3 py-1.5', md: 'gap-4 px-4 py-3', lg: 'gap-4 p-5' };

type ButtonProps = Omit<ComponentProps<'button'>, 'type'> & {
  label: string;
  hint?: string;
  icon?: LucideIcon;
  size?: keyof typeof SPACING;
};

export function OptionButton({ label, hint, icon, size = 'md', ...rest }: ButtonProps) {
  return (
    <button
      {...rest}
      type="button"
      className={classes(
        'flex items-center rounded-md bg-fill text-start not-aria-pressed:hover:bg-press',
        'aria-pressed:bg-chosen aria-pressed:shadow-chosen disabled:opacity-50',
        SPACING[size],
      )}
    >
      {icon && <Icon of={icon} size={size === 'sm' ? undefined : 'lg'} className="text-ink-2" />}
      <span className="grid gap-0.5">
        <b className={size === 'lg' ? 'text-lg' : undefined}>{label}</b>
        {hint && <span className="text-sm text-ink-2">{hint}</span>}
      </span>
    </button>
  );
}
