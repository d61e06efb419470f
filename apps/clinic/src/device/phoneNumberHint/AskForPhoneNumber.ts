/** Lets the person pick the number of this phone; null when they don't, or where no such service exists. */
export type AskForPhoneNumber = () => Promise<string | null>;
