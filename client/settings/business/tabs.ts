import { FileCheck, Percent, Receipt, SlidersHorizontal, Store } from 'lucide-react';
import type { ComponentType } from 'react';
import { phrase } from '../../i18n/language';
import type { LucideIcon } from '../../ui/Icon';
import { CloudCards } from '../cloud/CloudCards';
import { BusinessTypeFields } from './BusinessTypeFields';
import { EInvoiceFields } from './EInvoiceFields';
import type { TabProps } from './form';
import { LanguageCard } from './LanguageCard';
import { ReceiptFields } from './ReceiptFields';
import { TaxFields } from './TaxFields';
import { TillCards } from './TillCards';
import { TillFields } from './TillFields';

type SettingsTab = {
  value: string;
  label: string;
  icon: LucideIcon;
  /** Cards that save by themselves, above the form. */
  Before?: ComponentType<TabProps>;
  /** What the page's Save sends. */
  Fields?: ComponentType<TabProps>;
  /** The same as `Before`, under the form. */
  After?: ComponentType<TabProps>;
};

export const BUSINESS_SETTINGS_TABS: [SettingsTab, ...SettingsTab[]] = [
  { value: 'receipt', label: phrase('Receipt & identity'), icon: Receipt, Fields: ReceiptFields },
  { value: 'tax', label: phrase('Tax & service charge'), icon: Percent, Fields: TaxFields },
  { value: 'till', label: phrase('Till behaviour'), icon: Store, Before: TillCards, Fields: TillFields },
  { value: 'jofotara', label: phrase('National e-invoicing'), icon: FileCheck, Fields: EInvoiceFields },
  {
    value: 'advanced',
    label: phrase('Advanced'),
    icon: SlidersHorizontal,
    Before: LanguageCard,
    Fields: BusinessTypeFields,
    After: CloudCards,
  },
];
