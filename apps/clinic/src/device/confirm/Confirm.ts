export type Question = { title: string; message: string; accept: string; refuse: string };

/** Asks with the platform's own dialog, which needs no screen of ours. */
export type Confirm = (question: Question) => Promise<boolean>;
