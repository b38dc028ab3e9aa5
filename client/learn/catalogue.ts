import { ChefHat, Clock, Factory, type LucideIcon, Package, ShoppingCart } from 'lucide-react';
import type { Features } from '../../shared/features';
import { useBusinessType } from '../app/shop/useBusinessType';

/** One film. Its texts are Arabic in every language, as the film is. */
export type LearnEpisode = {
  id: string;
  num: number;
  path: string;
  title: string;
  icon: LucideIcon;
  /** Its page under /learn/. */
  htmlFile: string;
  desc: string;
  keywords: string;
  /** It is offered only while this is switched on. */
  feature?: keyof Features;
};

export const LEARN_PATH = '/admin/learn';

const EPISODES: Omit<LearnEpisode, 'num' | 'path'>[] = [
  {
    id: 'menu-items',
    title: 'المنيو والأصناف',
    icon: ChefHat,
    htmlFile: 'ep01-menu-items.html',
    desc: 'كيف تبني المنيو: الفئات، الأصناف، الأسعار، والخيارات الإضافية.',
    keywords: 'منيو اصناف منتجات فئات اسعار menu products categories',
  },
  {
    id: 'ingredients-recipes',
    title: 'المواد الأولية والوصفات',
    icon: Package,
    htmlFile: 'ep02-ingredients.html',
    desc: 'تعريف المواد الأولية وربطها بوصفات المنتجات ليخصم المخزون تلقائياً.',
    keywords: 'مواد اولية وصفات مخزون ingredients recipes inventory',
  },
  {
    id: 'shifts',
    title: 'الورديات',
    icon: Clock,
    htmlFile: 'ep03-shifts.html',
    desc: 'فتح الوردية وإغلاقها، عدّ الدرج، وقراءة تقرير الوردية.',
    keywords: 'وردية ورديات درج اقفال shifts drawer close',
  },
  {
    id: 'purchases-suppliers',
    title: 'المشتريات والموردون',
    icon: ShoppingCart,
    htmlFile: 'ep04-purchases.html',
    desc: 'تسجيل فواتير الموردين، الذمم والدفعات، ودخول البضاعة للمخزون.',
    keywords: 'مشتريات موردون فواتير ذمم purchases suppliers invoices',
  },
  {
    id: 'manufacturing',
    title: 'التصنيع',
    icon: Factory,
    htmlFile: 'ep05-production.html',
    desc: 'إنتاج التحضيرات (صوصات، عجائن، خلطات) بالأوزان الفعلية ومردود الطبخات.',
    keywords: 'تصنيع تحضير انتاج دفعات manufacturing preps production',
    feature: 'manufacturing',
  },
];

const learnEpisodes: LearnEpisode[] = EPISODES.map((episode, at) => ({
  ...episode,
  num: at + 1,
  path: `${LEARN_PATH}/${episode.id}`,
}));

export function useAvailableLearnEpisodes(): LearnEpisode[] {
  const { features } = useBusinessType();
  return learnEpisodes.filter(({ feature }) => !feature || features[feature]);
}
