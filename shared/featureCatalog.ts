import { BUSINESS_TYPES, type BusinessType } from './businessTypes';

type Feature = {
  key: string;
  label_ar: string;
  hint_ar: string;
  /** The business types that have it unless the shop says otherwise. */
  on: readonly BusinessType[];
  /** Where a switched-off feature is refused. */
  enforcement: 'core-routes' | 'server-gate' | 'till-lan' | 'client-only';
  /** Where the switch means something. */
  surfaces: readonly ('desktop' | 'web' | 'till')[];
};

const everyType = BUSINESS_TYPES;
const everywhere = ['desktop', 'web', 'till'] as const;

/** The modules that a shop can do without. Whatever there is to know about a switch stands here. */
const catalog = [
  {
    key: 'customers_credit',
    label_ar: 'الزبائن والذمم',
    hint_ar: 'حسابات الزبائن والبيع الآجل',
    on: ['supermarket', 'cafe', 'retail'],
    enforcement: 'core-routes',
    surfaces: everywhere,
  },
  {
    key: 'sales_channels',
    label_ar: 'قنوات البيع',
    hint_ar: 'تسعير لكل قناة وتطبيقات التوصيل',
    on: ['cafe', 'restaurant', 'fastfood'],
    enforcement: 'client-only',
    surfaces: everywhere,
  },
  {
    key: 'shifts_required',
    label_ar: 'إلزام فتح وردية قبل البيع',
    hint_ar: '',
    on: everyType,
    enforcement: 'client-only',
    surfaces: everywhere,
  },
  {
    key: 'tables',
    label_ar: 'الطاولات (صالة)',
    hint_ar: 'مخطط الصالة وفتح الطلبات على الطاولات',
    on: ['restaurant'],
    enforcement: 'core-routes',
    surfaces: everywhere,
  },
  {
    key: 'manufacturing',
    label_ar: 'التصنيع (التجهيزات)',
    hint_ar: '',
    on: ['restaurant', 'fastfood'],
    enforcement: 'core-routes',
    surfaces: everywhere,
  },
  {
    key: 'weighed_barcode',
    label_ar: 'باركود الميزان',
    hint_ar: '',
    on: ['supermarket'],
    enforcement: 'client-only',
    surfaces: everywhere,
  },
  {
    key: 'expiry_tracking',
    label_ar: 'تتبّع الصلاحيات',
    hint_ar: '',
    on: ['supermarket'],
    enforcement: 'client-only',
    surfaces: everywhere,
  },
  {
    key: 'stocktake',
    label_ar: 'الجرد والهدر',
    hint_ar: '',
    on: ['supermarket'],
    enforcement: 'client-only',
    surfaces: everywhere,
  },
  {
    key: 'suppliers',
    label_ar: 'الموردون والمشتريات',
    hint_ar: 'حسابات الموردين وأوامر الشراء',
    on: ['supermarket', 'restaurant', 'retail'],
    enforcement: 'client-only',
    surfaces: everywhere,
  },
  {
    key: 'promotions',
    label_ar: 'محرّك العروض',
    hint_ar: '',
    on: everyType,
    enforcement: 'client-only',
    surfaces: everywhere,
  },
  {
    key: 'subscriptions',
    label_ar: 'اشتراكات الوجبات',
    hint_ar: '',
    on: [],
    enforcement: 'core-routes',
    surfaces: everywhere,
  },
  {
    key: 'central_warehouse',
    label_ar: 'مستودع مركزي وتحويلات',
    hint_ar: 'يفتح شاشة تحويلات المخزون',
    on: [],
    enforcement: 'client-only',
    surfaces: everywhere,
  },
  {
    key: 'manager_app',
    label_ar: 'تطبيق المدير',
    hint_ar: 'تطبيق جوال للمالك + حسابات «عرض فقط»',
    on: [],
    enforcement: 'server-gate',
    surfaces: ['web'],
  },
  {
    key: 'digital_menu',
    label_ar: 'المنيو الرقمي (QR)',
    hint_ar: 'منيو عام يُفتح بمسح رمز من جوال الزبون',
    on: [],
    enforcement: 'server-gate',
    surfaces: ['web'],
  },
  {
    key: 'kds',
    label_ar: 'شاشة المطبخ (KDS)',
    hint_ar: 'شاشة تحضير في المطبخ بدل طباعة أوراق المطبخ',
    on: [],
    enforcement: 'server-gate',
    surfaces: ['web', 'till'],
  },
  {
    key: 'advanced_reports',
    label_ar: 'التقارير المتقدمة',
    hint_ar: 'الذروة والربحية والدوران والتوقّع',
    on: [],
    enforcement: 'server-gate',
    surfaces: ['web'],
  },
  {
    key: 'waiter_app',
    label_ar: 'تطبيق الويتر',
    hint_ar: 'تابلت النادل على شبكة المحل يفتح الطلبات على الكاشير',
    on: everyType,
    enforcement: 'till-lan',
    surfaces: ['web', 'till'],
  },
  {
    key: 'owner_alerts',
    label_ar: 'تنبيهات المالك (تلغرام)',
    hint_ar: 'ملخص اليوم، عجز الوردية، مخزون منخفض، قفزة إلغاءات — على تلغرام',
    on: everyType,
    enforcement: 'server-gate',
    surfaces: ['web'],
  },
  {
    key: 'audit_log',
    label_ar: 'سجل التدقيق',
    hint_ar: 'من ألغى أو خصم أو حذف أو غيّر سعراً، ومتى، ومن أي جهاز',
    on: everyType,
    enforcement: 'server-gate',
    surfaces: ['web'],
  },
  {
    key: 'vat_return',
    label_ar: 'إقرار ضريبة المبيعات',
    hint_ar: 'ضريبة المخرجات ناقص المدخلات، بتفاصيل كل فاتورة — للمحاسب',
    on: everyType,
    enforcement: 'server-gate',
    surfaces: ['web'],
  },
  {
    key: 'online_till',
    label_ar: 'الكاشير السحابي (أونلاين)',
    hint_ar: 'كاشير بلا قاعدة محلية يعمل مباشرة على السحابة — ويندوز وأندرويد',
    on: [],
    enforcement: 'server-gate',
    surfaces: ['web'],
  },
  {
    key: 'ai_assistant',
    label_ar: 'المساعد الذكي (Claude / ChatGPT)',
    hint_ar: 'اسأل Claude أو ChatGPT عن أرقامك وسجّل فواتير الموردين من المحادثة',
    on: [],
    enforcement: 'server-gate',
    surfaces: ['web'],
  },
  {
    key: 'staff_food_store',
    label_ar: 'مخزن أكل الموظفين',
    hint_ar: 'مخزن لاستهلاك الموظفين، يُنشأ تلقائياً عند تفعيل الميزة',
    on: [],
    enforcement: 'client-only',
    surfaces: ['web'],
  },
  {
    key: 'orders_log',
    label_ar: 'سجل الطلبات على الكاشير',
    hint_ar: 'شاشة استعراض وإعادة طباعة فواتير يوم العمل الحالي على الكاشير',
    on: everyType,
    enforcement: 'client-only',
    surfaces: ['web', 'till'],
  },
] as const satisfies Feature[];

export type FeatureKey = (typeof catalog)[number]['key'];

export const FEATURE_CATALOG: readonly (Feature & { key: FeatureKey })[] = catalog;
