/** What the shell tells a page. */
export type EventName = 'customer-display-data' | 'update-ready' | 'update-idle-query';

/** What a page knows before its own code runs, anew at each load. */
export type PageStart = {
  /** Only pages of this origin get the bridge. */
  origin: string;
  /** Only in the main window of an online till. */
  onlineTill?: { version: string; deviceId: string };
};
