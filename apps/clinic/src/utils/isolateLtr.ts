/** Keeps digits and addresses from left to right within an Arabic sentence. */
export const isolateLtr = (text: string) => `\u2066${text}\u2069`;
