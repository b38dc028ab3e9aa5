/** What a route answers that has done its work and has nothing more to tell. */
export type DoneReply = { success: true };

/** The same, said in a sentence. */
export type MessageReply = DoneReply & { message: string };

/** What a new record is known by. */
export type AddedReply = { id: string };

/** The answer to a write that may come again under its id: `duplicate` says that this one did, and booked nothing more. */
export type MaybeRepeated<Answer> = Answer & { duplicate?: true };
