/** Phones read a whole text at once: `spokenAs` says it, and no word within it has to. */
export const SpokenMark = (_: { children: string }) => null;

export const spokenAs = (text: string) => ({ accessibilityLabel: text });
