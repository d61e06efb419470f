/**
 * Keeps a screen's own parameters, each as one text: the first of a repeated one, and none for a
 * missing value, an empty array or the text "undefined".
 */
export type RouteParams = Readonly<Record<string, string | readonly string[] | undefined>>;
/** A screen's own parameters as they stand in the address. */
export type UrlTexts = Readonly<Record<string, string>>;

export const pickOwnParams = (params: RouteParams, ownKeys: ReadonlySet<string>): UrlTexts =>
  Object.fromEntries(
    Object.entries(params).flatMap(([key, value]) => {
      const text = typeof value === 'object' ? value[0] : value;
      return ownKeys.has(key) && text !== undefined && text !== 'undefined' ? [[key, text]] : [];
    }),
  );
