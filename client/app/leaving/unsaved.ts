/** The open forms, each with whether it holds unsaved work. */
export const forms = new Set<{ current: boolean }>();

export const anyUnsaved = (): boolean => [...forms].some(unsaved => unsaved.current);
