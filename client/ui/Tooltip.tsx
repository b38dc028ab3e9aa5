import { cloneElement, type ReactElement } from 'react';
import { tipProps } from './tips';

/** Shows `text` when the mouse rests on its one child. Never the only place where something is said. */
export function Tooltip({
  text,
  children,
}: {
  text: string;
  children: ReactElement<{ 'data-tip'?: string }>;
}) {
  return cloneElement(children, tipProps(text));
}
