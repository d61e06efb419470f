/** The parsed address; undefined where the text is none. Older browsers lack `URL.canParse` and `URL.parse`. */
export const parseUrl = (text: string, base?: string): URL | undefined => {
  try {
    return new URL(text, base);
  } catch {
    return undefined;
  }
};
