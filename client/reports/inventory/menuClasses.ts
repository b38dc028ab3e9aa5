import type { MenuClass } from '../../../shared/reports/stock';
import { phrase } from '../../i18n/language';
import type { ClassLook } from './ClassCards';

export const MENU_CLASSES: Record<MenuClass, ClassLook> = {
  Star: { label: phrase('Star'), tone: 'ok', tip: phrase('Popular & profitable — protect and feature it.') },
  Plowhorse: {
    label: phrase('Plowhorse'),
    tone: 'info',
    tip: phrase('Popular but thin margin — re-cost or nudge price.'),
  },
  Puzzle: {
    label: phrase('Puzzle'),
    tone: 'warn',
    tip: phrase('Profitable but ignored — promote or reposition.'),
  },
  Dog: { label: phrase('Dog'), tone: 'bad', tip: phrase('Slow & low margin — rework or retire.') },
};
