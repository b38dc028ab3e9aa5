export const tillCheckoutCustomer = {
  'Attach {name}': 'اربط {name}',
  'Attach a customer to this sale to earn — and spend — points.':
    'اربط زبوناً بهذا البيع ليكسب النقاط ويصرفها.',
  'Charge {name}': 'سجّل على حساب {name}',
  "Charging {total} on the customer's account — collected later.":
    'تُسجَّل {total} على حساب الزبون وتُحصَّل لاحقاً.',
  'Loyalty customer': 'زبون النقاط',
  'New|customer': 'جديد',
  'No customers found. Create one with "New".': 'لا يوجد زبائن. أضف واحداً من زر «جديد».',
  'Select a customer': 'اختر زبوناً',
  "This sale would exceed the customer's credit limit ({limit}).":
    'هذا البيع يتجاوز سقف دَين الزبون ({limit}).',
  'Search by name or phone...': 'ابحث بالاسم أو الهاتف…',
  'Customer name is required.': 'اكتب اسم الزبون.',
  'Failed to save customer': 'تعذّر حفظ الزبون',
  'Credit Sale': 'بيع آجل',
  Phone: 'الهاتف',
};
