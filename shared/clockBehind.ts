/**
 * No clock that is right stands before the day on which this version was built. The build writes that day in here; for
 * sources that run as they are, no clock is behind.
 */
export const isClockBehind = (now = Date.now()): boolean => now < Number(process.env.BUILT_ON);
