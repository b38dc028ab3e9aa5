type Dish = { name: string; english: string; price: number; picture?: string; options?: string[] };
type Category = { name: string; color: string; icon: string; dishes: Dish[] };
type OptionGroup = {
  name: string;
  type: 'choice' | 'quick' | 'addon';
  required?: boolean;
  options: [string, number][];
};

export const optionGroups: Record<string, OptionGroup> = {
  size: {
    name: 'الحجم',
    type: 'choice',
    required: true,
    options: [
      ['وسط', 0],
      ['كبير', 0.5],
    ],
  },
  milk: {
    name: 'الحليب',
    type: 'choice',
    options: [
      ['كامل الدسم', 0],
      ['خالي الدسم', 0],
      ['شوفان', 0.75],
      ['لوز', 0.75],
    ],
  },
  sugar: {
    name: 'السكر',
    type: 'quick',
    options: [
      ['بدون سكر', 0],
      ['سكر خفيف', 0],
      ['سكر زيادة', 0],
    ],
  },
  extras: {
    name: 'إضافات',
    type: 'addon',
    options: [
      ['جبنة زيادة', 0.5],
      ['زيتون', 0.25],
      ['خضار', 0.25],
    ],
  },
};

export const menu: Category[] = [
  {
    name: 'مشروبات ساخنة',
    color: '#ca9252',
    icon: 'hot-drinks',
    dishes: [
      {
        name: 'كابتشينو',
        english: 'Cappuccino',
        price: 2.25,
        picture: 'cappuccino',
        options: ['size', 'milk', 'sugar'],
      },
      {
        name: 'قهوة تركية',
        english: 'Turkish coffee',
        price: 1.25,
        picture: 'turkish-coffee',
        options: ['sugar'],
      },
      { name: 'شاي بالنعناع', english: 'Mint tea', price: 1, picture: 'mint-tea', options: ['sugar'] },
      { name: 'لاتيه', english: 'Latte', price: 2.5, options: ['size', 'milk'] },
      { name: 'إسبريسو', english: 'Espresso', price: 1.5 },
      { name: 'سحلب', english: 'Sahlab', price: 2 },
    ],
  },
  {
    name: 'مشروبات باردة',
    color: '#49accf',
    icon: 'cold-drinks',
    dishes: [
      {
        name: 'سبانش لاتيه مثلّج',
        english: 'Iced Spanish latte',
        price: 3.25,
        picture: 'spanish-latte',
        options: ['size', 'milk'],
      },
      { name: 'أمريكانو مثلّج', english: 'Iced americano', price: 2.25, picture: 'iced-americano' },
      { name: 'ليمون بالنعناع', english: 'Mint lemonade', price: 2, picture: 'lemonade', options: ['size'] },
      { name: 'عصير برتقال طازج', english: 'Fresh orange juice', price: 2.25, picture: 'orange' },
      { name: 'ماء معدني', english: 'Mineral water', price: 0.35 },
      { name: 'مشروب غازي', english: 'Soft drink', price: 0.75 },
    ],
  },
  {
    name: 'معجّنات',
    color: '#8faa5f',
    icon: 'bakery',
    dishes: [
      {
        name: 'مناقيش زعتر',
        english: 'Zaatar manakish',
        price: 0.75,
        picture: 'zaatar',
        options: ['extras'],
      },
      {
        name: 'مناقيش جبنة',
        english: 'Cheese manakish',
        price: 1.25,
        picture: 'cheese',
        options: ['extras'],
      },
      { name: 'فطيرة سبانخ', english: 'Spinach pie', price: 1 },
      { name: 'كرواسون زبدة', english: 'Butter croissant', price: 1.5 },
    ],
  },
  {
    name: 'ساندويش',
    color: '#d58966',
    icon: 'sandwich',
    dishes: [
      { name: 'توست حلّوم', english: 'Halloumi toast', price: 2.75, picture: 'halloumi', options: ['extras'] },
      { name: 'كلوب ساندويش دجاج مع البطاطا والصلصة الخاصة', english: 'Chicken club sandwich', price: 4.5 },
      { name: 'فلافل بالخبز العربي', english: 'Falafel wrap', price: 1.5, options: ['extras'] },
    ],
  },
  {
    name: 'حلويات',
    color: '#cd83ad',
    icon: 'dessert',
    dishes: [
      { name: 'كنافة نابلسية', english: 'Nabulsi kunafa', price: 2.5, picture: 'kunafa' },
      { name: 'تشيز كيك توت', english: 'Berry cheesecake', price: 3, picture: 'cheesecake' },
      { name: 'كوكيز شوكولاتة', english: 'Chocolate cookie', price: 1.5, picture: 'cookie' },
      { name: 'براونيز بالجوز', english: 'Walnut brownie', price: 1.75, picture: 'brownie' },
    ],
  },
];

export const staff = [
  { name: 'ليلى', role: 'cashier', pin: '1111' },
  { name: 'عمر', role: 'cashier', pin: '2222' },
  { name: 'رنا', role: 'manager', pin: '3333' },
];

export const MANAGER_PIN = '1234';

export const customers = [
  { name: 'مكتب الياسمين', phone: '0791234567', credit_limit: 150 },
  { name: 'سامي حداد', phone: '0780011223', credit_limit: null },
  { name: 'أم يزن', phone: '0775556677', credit_limit: 25 },
];
