import type { ReactNode } from 'react';
import { mayLeavePage } from '../app/leaving/useUnsavedGuard';
import { type Tab, Tabs } from '../ui/Tabs';
import { useFilters } from './useFilters';

type Props<Value extends string> = {
  label: string;
  /** At least one. */
  tabs: readonly Tab<Value>[];
  children: (tab: Value) => ReactNode;
};

/** Tabs that are pages of their own: the chosen one stands in the address, and unsaved work is asked about. */
export function PageTabs<Value extends string>({ label, tabs, children }: Props<Value>) {
  const [{ tab }, setFilters] = useFilters<{ tab: string }>({ tab: tabs[0]!.value });
  const { value } = tabs.find(({ value }) => value === tab) ?? tabs[0]!;
  const open = async (tab: Value) => (await mayLeavePage()) && setFilters({ tab });
  return (
    <Tabs manual label={label} tabs={tabs} value={value} onChange={open}>
      {children(value)}
    </Tabs>
  );
}
