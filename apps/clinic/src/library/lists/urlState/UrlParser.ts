/** How one value stands in an address. */
export type UrlParser<Value> = {
  /** Null for a text that is no such value. */
  parse(text: string): Value | null;
  serialize(value: Value): string;
  /** Whether two values are the same; by their texts when absent. */
  eq?(one: Value, other: Value): boolean;
};

/** A parser that has a value also for an address without its key. */
export type UrlParserWithDefault<Value> = UrlParser<Value> & { defaultValue: Value };

export type UrlParsers = Readonly<
  Record<
    string,
    {
      parse(text: string): unknown;
      serialize(value: never): string;
      eq?(one: never, other: never): boolean;
      defaultValue?: unknown;
    }
  >
>;

export type UrlValues<Parsers> = {
  [Key in keyof Parsers]: Parsers[Key] extends { defaultValue: infer Value }
    ? Value
    : Parsers[Key] extends { parse(text: string): infer Value }
      ? Value
      : never;
};

/** A value equal to its default is left out of the address. */
export const withDefault = <Value>(parser: UrlParser<Value>, defaultValue: Value): UrlParserWithDefault<Value> => ({
  ...parser,
  defaultValue,
});
