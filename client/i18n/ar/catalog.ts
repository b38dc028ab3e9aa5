export const catalog = {
  'Stock lies in one location. Add the product here, and restock it there.':
    'المخزون يكون في موقع واحد. أضف المنتج هنا، ثم زوّده من ذلك الموقع.',
};
