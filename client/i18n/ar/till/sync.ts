export const tillSync = {
  'Changes resolved against the owner': 'تعديلات تعارضت مع المالك',
  'Download error': 'خطأ في التنزيل',
  "Owner's changes that this till could not make": 'تعديلات من المالك لم يستطع هذا الكاشير تنفيذها',
  'Make them again in the web, or here.': 'أعد إجراءها من الموقع أو من هنا.',
  'Last owner update': 'آخر تحديث من المالك',
  'Last sync': 'آخر مزامنة',
  'Sync now': 'زامن الآن',
  'Sync problem': 'مشكلة مزامنة',
  'Syncing...': 'جارٍ المزامنة…',
  "This is normal — the owner's catalog edits take priority. Nothing was lost.":
    'هذا طبيعي: تعديلات المالك على الأصناف لها الأولوية. لم يضِع شيء.',
  'Upload error': 'خطأ في الرفع',
  'Waiting to upload': 'بانتظار الرفع',
  "Your change to «{label}» was kept; the owner's change was discarded.":
    'بقي تعديلك على «{label}» ولم يؤخذ تعديل المالك.',
  "Your change to «{label}» was replaced by the owner's change.": 'حلّ تعديل المالك محل تعديلك على «{label}».',
  'since {n} day(s)': ['قبل يوم', 'قبل يومين', 'قبل {n} أيام', 'قبل {n} يوماً'],
  'since {n} hr': ['قبل ساعة', 'قبل ساعتين', 'قبل {n} ساعات', 'قبل {n} ساعة'],
  'since {n} min': ['قبل دقيقة', 'قبل دقيقتين', 'قبل {n} دقائق', 'قبل {n} دقيقة'],
  '{n} pending': '{n} بالانتظار',
};
