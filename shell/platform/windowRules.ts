/** The cashier's keys never open the developer tools. */
export const opensDevTools = (key: string, control: boolean, shift: boolean): boolean =>
  key === 'F12' || (control && shift && /^[ijc]$/i.test(key));

export const hasOrigin = (url: string, origin: string): boolean =>
  URL.canParse(url) && new URL(url).origin === origin;
