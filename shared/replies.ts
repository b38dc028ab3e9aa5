/** What a route answers that has done its work and has nothing more to tell. */
export type DoneReply = { success: true };
