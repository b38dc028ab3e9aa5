import {
  Boxes,
  ChartColumn,
  ChartLine,
  ChevronDown,
  Lock,
  type LucideIcon,
  Package,
  Settings,
  Store,
  Truck,
  Users,
} from 'lucide-react';
import { common } from '../../i18n/ar/common';
import { Icon } from '../../ui/Icon';
import { usePressable } from './Screens';

type Group = { id: string; name: string; icon: LucideIcon; entries?: Record<string, string> };

/** A café's back office. An entry's key is its anchor; a heading's is `grp_` and its id. */
const GROUPS: Group[] = [
  {
    id: 'catalog',
    name: 'القائمة والمنتجات',
    icon: Package,
    entries: {
      // From the dictionary: the two words are easily taken for each other.
      navProducts: common.Products,
      navImport: 'استيراد المنيو',
      navCats: common.Categories,
      navOptions: 'خيارات المنتجات',
    },
  },
  {
    id: 'inventory',
    name: 'المخزون والجرد',
    icon: Boxes,
    entries: { navInventory: 'المخزون', navManufacturing: 'التصنيع' },
  },
  { id: 'insights', name: 'رؤى وتحليلات', icon: ChartLine },
  {
    id: 'purchasing',
    name: 'المشتريات والموردون',
    icon: Truck,
    entries: {
      navPurchases: 'المشتريات',
      navSuppliers: 'الموردون',
      navPO: 'أوامر الشراء',
      navSupPrices: 'أسعار الموردين',
    },
  },
  { id: 'reports', name: 'التقارير والعملاء', icon: Users },
  { id: 'system', name: 'الإعدادات والنظام', icon: Settings },
];

type Props = {
  active: string;
  open: string[];
  /** Headings that give way without a click, by their group's id. */
  pulses?: Record<string, number>;
};

export function Sidebar({ active, open, pulses }: Props) {
  return (
    <aside className="tv-film-side">
      <header className="tv-side-head">
        <span className="tv-mark">T</span>
        <b>
          Tavlin <small>الإدارة</small>
        </b>
      </header>
      <nav className="tv-nav">
        <NavItem anchor="navOverview" name="نظرة عامة" icon={ChartColumn} />
        {GROUPS.map(group => (
          <NavGroup
            key={group.id}
            {...group}
            active={active}
            open={open.includes(group.id)}
            pulse={pulses?.[group.id]}
          />
        ))}
      </nav>
      <footer className="tv-side-foot">
        <span>
          <Icon of={Store} /> العودة للكاشير
        </span>
        <span>
          <Icon of={Lock} /> قفل الإدارة والخروج
        </span>
      </footer>
    </aside>
  );
}

type GroupProps = Group & { active: string; open: boolean; pulse?: number };

function NavGroup({ id, name, icon, entries = {}, active, open, pulse }: GroupProps) {
  return (
    <details open={open}>
      <summary {...usePressable(`grp_${id}`, pulse)}>
        <Icon of={icon} />
        <span>{name}</span>
        <Icon of={ChevronDown} />
      </summary>
      {Object.entries(entries).map(([anchor, name]) => (
        <NavItem key={anchor} anchor={anchor} name={name} current={anchor === active} />
      ))}
    </details>
  );
}

type ItemProps = { anchor: string; name: string; icon?: LucideIcon; current?: boolean };

function NavItem({ anchor, name, icon, current }: ItemProps) {
  return (
    <a href={`#${anchor}`} {...usePressable(anchor)} aria-current={current ? 'page' : undefined}>
      {icon && <Icon of={icon} />}
      <span>{name}</span>
    </a>
  );
}
