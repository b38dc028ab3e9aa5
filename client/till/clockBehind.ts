/** No clock that is right stands before the day on which this version was built. */
export const isClockBehind = (): boolean => Date.now() < Number(import.meta.env.BUILT_ON);
