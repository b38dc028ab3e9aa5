// Pictures of the kit's controls, drawn with its classes. What they show follows from their props and the time.
import { ChevronDown, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { classes } from '../../ui/classes';
import { Icon } from '../../ui/Icon';
import { during, enter } from './motion';
import { usePressable, useTime } from './Screens';

type ButtonProps = {
  anchor?: string;
  kind?: 'primary' | 'quiet';
  icon?: LucideIcon;
  flip?: boolean;
  /** As a button that cannot be pressed yet. */
  dim?: boolean;
  className?: string;
  children?: ReactNode;
};

export function Btn({ anchor, kind, icon, flip, dim, className, children }: ButtonProps) {
  const look = classes('tv-btn', kind && `tv-btn-${kind}`, !children && 'tv-btn-icon', dim && 'opacity-45');
  return (
    <span {...usePressable(anchor)} className={classes(look, className)}>
      {icon && <Icon of={icon} flip={flip} />}
      {children}
    </span>
  );
}

export const PrimaryBtn = (props: ButtonProps) => <Btn kind="primary" {...props} />;

/** The small buttons at the end of a row. */
export const RowActions = ({ icons }: { icons: LucideIcon[] }) =>
  icons.map(icon => <Btn key={icon.displayName} kind="quiet" icon={icon} />);

export const Check = () => <i className="tv-check" />;

export function Labelled({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className="tv-field min-w-0">
      <span className="tv-label">{label}</span>
      {children}
    </div>
  );
}

type FieldProps = {
  label?: string;
  anchor?: string;
  value?: ReactNode;
  placeholder?: string;
  /** From when until when it has the focus. */
  focus?: [from: number, until: number];
  icon?: LucideIcon;
  className?: string;
  /** What hangs under it. */
  children?: ReactNode;
};

export function Field({ label, anchor, value, placeholder, focus, icon, className, children }: FieldProps) {
  const t = useTime();
  const focused = focus !== undefined && during(t, ...focus);
  const field = (
    <div data-anchor={anchor} data-focused={focused || undefined} className={classes('tv-input', className)}>
      {icon && <Icon of={icon} />}
      <bdi>
        {value || (!focused && <span className="tv-faint">{placeholder}</span>)}
        {focused && <i className="tv-film-caret" style={{ opacity: Number(t % 0.5 < 0.275) }} />}
      </bdi>
      {children}
    </div>
  );
  return label ? <Labelled label={label}>{field}</Labelled> : field;
}

/** A list is opened, and one of its options picked. */
type Choice = { opens: number; picks: number; option: string; anchor: string; leaves?: number };

type SelectProps = { anchor?: string; options: string[]; choice?: Choice; className?: string };

/** It shows its first option until the choice is made. */
export function Select({ anchor, options, choice, className }: SelectProps) {
  const t = useTime();
  const focused = choice && during(t, choice.opens, choice.leaves ?? choice.picks);
  return (
    <div data-anchor={anchor} data-focused={focused || undefined} className={classes('tv-input', className)}>
      <bdi className="flex-1">{choice && t >= choice.picks ? choice.option : options[0]}</bdi>
      <Icon of={ChevronDown} size="sm" />
      {choice && during(t, choice.opens, choice.picks + 0.08) && (
        <DropList
          opacity={enter(t, choice.opens, 0.15)}
          options={options.map(text => ({
            text,
            anchor: text === choice.option ? choice.anchor : undefined,
            hot: text === (t < choice.picks - 0.45 ? options[0] : choice.option),
          }))}
        />
      )}
    </div>
  );
}

type Option = { text: string; hint?: string; anchor?: string; hot: boolean };

export function DropList({ options, opacity = 1 }: { options: Option[]; opacity?: number }) {
  return (
    <div className="tv-menu" style={{ opacity }}>
      {options.map(({ text, hint, anchor, hot }) => (
        <div key={text} data-anchor={anchor} data-highlighted={hot || undefined}>
          {text}
          {hint && <span className="tv-faint">{hint}</span>}
        </div>
      ))}
    </div>
  );
}

/** Chips, or the segments of one bar. The first is the chosen one. */
export function Choices({ bar, choices }: { bar?: boolean; choices: [text: string, icon?: LucideIcon][] }) {
  return (
    <div className={bar ? 'tv-seg' : 'tv-chips'}>
      {choices.map(([text, icon], at) => (
        <span key={text} className={bar ? undefined : 'tv-chip'} data-state={at === 0 ? 'on' : undefined}>
          {icon && <Icon of={icon} />}
          <bdi>{text}</bdi>
        </span>
      ))}
    </div>
  );
}

export const fils = (amount: number): string => amount.toFixed(3);

export function Dinars({ value, className }: { value: number; className?: string }) {
  return (
    <span className={classes('tv-money', className)}>
      <bdi className="tv-num">{fils(value)}</bdi> <span className="tv-unit">دينار</span>
    </span>
  );
}
