import { html, rollDocument } from '../../receipts/html';
import css from './calibration.css?inline';

/** A ruler as wide as the sheet: its last number that reaches the paper is the width that the printer prints. */
export function calibrationPageHtml(widthMm: number): string {
  const ticks = Array.from({ length: Math.floor(widthMm / 5) }, (_, at) => 5 * (at + 1));
  const body = html`<body>
<header>معايرة الطباعة<small dir="ltr">PRINT CALIBRATION — ${widthMm}mm</small></header>
<p class="ends"><span>◀ يمين</span><span>يسار ▶</span></p>
<p class="bar">■ يجب أن يظهر السهمان أعلاه كاملين ■</p>
<div class="ruler" dir="ltr">${ticks.map(mm => html`<i style="left: ${mm}mm"></i><b style="left: ${mm}mm">${mm}</b>`)}</div>
<p class="mono digits" dir="ltr">${'1234567890'.repeat(12)}</p>
<section>
<p class="ends"><span>الرصيد الافتتاحي</span><b>96.900</b></p>
<p class="ends"><span>إجمالي المبيعات</span><b>45.250</b></p>
<p class="ends mono" dir="ltr"><span>TOTAL</span><b>107.550 JOD</b></p>
</section>
<section>
<small>• آخر رقم ظاهر على المسطرة = عرض الطباعة الفعلي بالمليمتر.</small>
<small>• اكتب هذا الرقم في إعدادات الطباعة ← عرض الطباعة، ثم اطبع هذه الصفحة مرة أخرى.</small>
<small>• إذا لم يظهر الشريط الأسود أو ظهر رمادياً، فالمشكلة في الدرايفر لا في العرض.</small>
</section>
</body>`;
  return rollDocument(`${css} html { width: ${widthMm}mm; }`, body, { lang: 'ar', dir: 'rtl' });
}
