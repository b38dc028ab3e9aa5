/** No clock that is right stands before the day on which this version was built. */
export const isClockBehind = (now = Date.now()): boolean => now < Number(import.meta.env.BUILT_ON);
