/** Shown exactly when nothing can be fetched, so it needs no font, picture or script. The shell does the retrying. */
const PAGE = `<!doctype html>
<html lang="ar" dir="rtl">
<meta charset="utf-8">
<title>تافلين — انقطع الاتصال</title>
<style>
  body { margin: 0; height: 100vh; display: grid; place-content: center; justify-items: center; gap: 8px; text-align: center;
    background: #131211; color: #c9c6c0; font: 20px/1.6 Cairo, "Segoe UI", Tahoma, sans-serif; user-select: none; }
  b { width: 72px; border-radius: 12px; background: #026e75; color: #fff; font-size: 44px; line-height: 72px; }
  h1 { margin: 16px 0 8px; color: #f6f4f0; font-size: 32px; }
  p { margin: 0; }
  footer { margin-top: 24px; font-size: 16px; }
  i { display: inline-block; width: 10px; height: 10px; margin-inline-end: 10px; border-radius: 50%; background: #e8b04a;
    animation: pulse 1s infinite alternate; }
  @keyframes pulse { to { opacity: 0.2; } }
</style>
<b>T</b>
<h1>لا يمكن الوصول إلى خدمة تافلين</h1>
<p>الكاشير يعمل عبر الإنترنت، ولا يمكنه تسجيل المبيعات أثناء الانقطاع.</p>
<p>تحقّق من اتصال المحل بالإنترنت (الراوتر أو كابل الشبكة).</p>
<footer><i></i>تُعاد المحاولة تلقائياً كل ٥ ثوانٍ.</footer>
</html>`;

export const OFFLINE_PAGE = `data:text/html;charset=utf-8,${encodeURIComponent(PAGE)}`;
