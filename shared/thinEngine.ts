/** `GET /api/platform`, which only the thin till's engine answers. */
export type EnginePlatform = { platform: 'android-thin'; thin: true };
