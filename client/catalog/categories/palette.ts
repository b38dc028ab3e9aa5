import { phrase } from '../../i18n/language';

/** The colours offered for a category; any other may be stored too. */
export const categoryPalette = [
  { label: phrase('Red'), color: '#ef4444' },
  { label: phrase('Orange'), color: '#f97316' },
  { label: phrase('Amber'), color: '#f59e0b' },
  { label: phrase('Lime'), color: '#84cc16' },
  { label: phrase('Green'), color: '#22c55e' },
  { label: phrase('Teal'), color: '#14b8a6' },
  { label: phrase('Sky'), color: '#0ea5e9' },
  { label: phrase('Blue'), color: '#3b82f6' },
  { label: phrase('Violet'), color: '#8b5cf6' },
  { label: phrase('Pink'), color: '#ec4899' },
  { label: phrase('Rose'), color: '#f43f5e' },
  { label: phrase('Slate'), color: '#64748b' },
];
