export const app = {
  'Network error occurred': 'انقطع الاتصال. تحقّق من الشبكة وحاول مرة ثانية.',
  'Request failed.': 'لم ينجح الطلب. حاول مرة ثانية.',
};
