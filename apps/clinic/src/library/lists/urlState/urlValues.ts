import type { UrlParser, UrlParsers, UrlValues } from './UrlParser';

type AnyParser = UrlParser<unknown> & { defaultValue?: unknown };

/** The text of a value, or undefined for one that the address leaves out. */
const textOf = ({ serialize, eq, defaultValue }: AnyParser, value: unknown) => {
  if (value === null || value === undefined) return undefined;
  const text = serialize(value);
  if (defaultValue === undefined) return text;
  const isDefault = eq ? eq(value, defaultValue) : text === serialize(defaultValue);
  return isDefault ? undefined : text;
};

type Texts = Readonly<Record<string, string>>;

/** The values of a screen's own parameters. */
export const readUrlValues = <const Parsers extends UrlParsers>(parsers: Parsers, texts: Texts): UrlValues<Parsers> =>
  Object.fromEntries(
    Object.entries(parsers as unknown as Record<string, AnyParser>).map(([key, { parse, defaultValue = null }]) => {
      const text = texts[key];
      return [key, text === undefined ? defaultValue : (parse(text) ?? defaultValue)];
    }),
  ) as UrlValues<Parsers>;

/** The parameters for the values; those that the address leaves out are undefined. */
export const writeUrlValues = <const Parsers extends UrlParsers>(
  parsers: Parsers,
  values: Partial<UrlValues<Parsers>>,
): Record<string, string | undefined> =>
  Object.fromEntries(
    Object.entries(values).map(([key, value]) => [key, textOf(parsers[key] as unknown as AnyParser, value)]),
  );
