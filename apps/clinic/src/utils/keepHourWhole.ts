/** Keeps "ص" or "م" on the line of its hour. */
export const keepHourWhole = (text: string): string => text.replace(/(\p{Nd}) (?=[صم](?!\p{L}))/gu, '$1\u00a0');
