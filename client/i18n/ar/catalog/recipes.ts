export const recipes = {
  'Saving…': 'جارٍ الحفظ…',
  'Cooking loss {p}%': 'فاقد الطبخ {p}٪',
};
