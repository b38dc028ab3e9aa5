import {
  Beef,
  Box,
  Carrot,
  CircleDashed,
  Croissant,
  CupSoda,
  Milk,
  Refrigerator,
  Rows3,
  Snowflake,
  SprayCan,
  Store,
  Wheat,
} from 'lucide-react';
import { NO_PLACE } from '../../../shared/web/storageAreas';
import { phrase } from '../../i18n/language';
import type { LucideIcon } from '../../ui/Icon';

export const areaIcons = [
  { key: 'box', drawing: Box, name: phrase('Box|storage') },
  { key: 'fridge', drawing: Refrigerator, name: phrase('Fridge|storage') },
  { key: 'freezer', drawing: Snowflake, name: phrase('Freezer|storage') },
  { key: 'dry', drawing: Wheat, name: phrase('Dry goods|storage') },
  { key: 'shelf', drawing: Rows3, name: phrase('Shelf|storage') },
  { key: 'produce', drawing: Carrot, name: phrase('Vegetables|storage') },
  { key: 'meat', drawing: Beef, name: phrase('Meat|storage') },
  { key: 'dairy', drawing: Milk, name: phrase('Dairy|storage') },
  { key: 'bakery', drawing: Croissant, name: phrase('Bakery|storage') },
  { key: 'drinks', drawing: CupSoda, name: phrase('Drinks|storage') },
  { key: 'cleaning', drawing: SprayCan, name: phrase('Cleaning|storage') },
  { key: 'counter', drawing: Store, name: phrase('Counter|storage') },
];

export const USUAL_ICON = 'box';

export const iconOfArea = ({ id, icon }: { id: string; icon: string }): LucideIcon =>
  id === NO_PLACE ? CircleDashed : (areaIcons.find(({ key }) => key === icon)?.drawing ?? Box);
