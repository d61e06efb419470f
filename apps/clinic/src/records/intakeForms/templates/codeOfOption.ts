/** What an answer stores for a choice, made of the words that stand for it. */
export const codeOfOption = (display: string) => display.toLowerCase().replace(/\s+/g, '-');
