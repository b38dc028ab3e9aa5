export const appCloud = {
  'no connection to the cloud': 'لا يوجد اتصال بالسحابة',
};
