/** What `shared/clockBehind.ts` reads, for the builders of the screens and the server. */
export const BUILT_ON = { 'process.env.BUILT_ON': String(new Date().setUTCHours(0, 0, 0, 0)) };
