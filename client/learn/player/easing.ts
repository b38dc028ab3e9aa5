export const easeOutCubic = (progress: number): number => 1 - (1 - progress) ** 3;

export const easeInOutCubic = (progress: number): number =>
  progress < 0.5 ? 4 * progress ** 3 : 1 - (2 - 2 * progress) ** 3 / 2;

const OVERSHOOT = 1.70158;

/** Goes past 1 before it settles there. */
export const easeOutBack = (progress: number): number =>
  1 + (OVERSHOOT + 1) * (progress - 1) ** 3 + OVERSHOOT * (progress - 1) ** 2;
