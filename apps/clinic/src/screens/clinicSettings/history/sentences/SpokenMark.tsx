/** Nothing: screen readers of phones read a text as a whole, for which `spokenAs` gives them the words. */
export const SpokenMark = (_: { children: string }) => null;

export const spokenAs = (text: string) => ({ accessibilityLabel: text });
