export const assistant = {
  'Connect an AI assistant to your shop': 'اربط مساعداً ذكياً بمحلك',
  'Ask Claude or ChatGPT for your numbers, invoices and reports — and let it record what you allow — right from the chat. Every connection is a member of this business who signed in and approved it; every action lands in the audit log under that member.':
    'اسأل Claude أو ChatGPT عن أرقامك وفواتيرك وتقاريرك — ودعه يسجّل ما تسمح به — من المحادثة مباشرة. كل اتصال هو لعضو في هذا المحل سجّل دخوله ووافق عليه، وكل إجراء يُكتب في سجل التدقيق باسم ذلك العضو.',
  'The assistant is available in the web edition only.': 'المساعد الذكي متاح في نسخة الويب فقط.',
  'The assistant is not enabled on this server (WEB_PUBLIC_URL is unset).':
    'المساعد غير مفعّل على هذا الخادم (لم يُضبط WEB_PUBLIC_URL).',
  'Connector URL': 'رابط الموصّل',
  'In Claude: Customize → Connectors → Add custom connector → paste the URL → Connect, then sign in with your Tavlin account and choose what Claude may do.':
    'في Claude: افتح Customize، ثم Connectors، ثم Add custom connector، والصق الرابط واضغط Connect. بعدها سجّل الدخول بحسابك في Tavlin واختر ما تسمح له به.',
  'From Claude Code:': 'من Claude Code:',
  'On the ChatGPT website: open Plugins → press + → add a custom MCP server → name it Tavlin → paste the URL → choose OAuth → Create, then sign in with your Tavlin account and choose what ChatGPT may do.':
    'في موقع ChatGPT: افتح صفحة Plugins، واضغط +، واختر إضافة خادم MCP مخصّص، وسمّه Tavlin، والصق الرابط، واختر OAuth ثم Create. بعدها سجّل الدخول بحسابك في Tavlin واختر ما تسمح له به.',
  'Adding a custom server in ChatGPT depends on your ChatGPT plan.':
    'إضافة خادم مخصّص في ChatGPT تعتمد على نوع اشتراكك فيه.',
  'Active connections': 'الاتصالات الفعّالة',
  'What did the assistant do?': 'ماذا فعل المساعد؟',
  'Only the business owner can manage the assistant.': 'إدارة المساعد لمالك المحل وحده.',
  'Record purchases': 'تسجيل المشتريات',
  'Read reports': 'قراءة التقارير',
  Member: 'العضو',
  Client: 'التطبيق',
  Permissions: 'الصلاحيات',
  'Last used': 'آخر استخدام',
  Never: 'ولا مرة',
  'No connections yet.': 'لا اتصالات بعد.',
  'Could not load the assistant connections.': 'تعذّر تحميل اتصالات المساعد.',
  'Revoke this connection? The assistant will stop working for it immediately.':
    'إلغاء هذا الاتصال؟ سيتوقف المساعد عن العمل عبره فوراً.',
  'Could not revoke the connection.': 'تعذّر إلغاء الاتصال.',
  Revoke: 'إلغاء الربط',
};
