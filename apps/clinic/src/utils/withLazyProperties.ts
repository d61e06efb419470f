type Built<Builders> = { readonly [Name in keyof Builders]: Builders[Name] extends () => infer Value ? Value : never };

/**
 * A copy of the record with more properties, each created when it is first read.
 *
 *     withLazyProperties({ locale }, { formatter: () => new Intl.NumberFormat(locale) }).formatter
 */
export const withLazyProperties = <Base extends object, Builders extends Record<string, () => unknown>>(
  base: Base,
  builders: Builders,
): Base & Built<Builders> => {
  const record = { ...base };
  for (const [name, build] of Object.entries(builders)) {
    Object.defineProperty(record, name, {
      enumerable: true,
      configurable: true,
      get: () => {
        const value = build();
        Object.defineProperty(record, name, { enumerable: true, value });
        return value;
      },
    });
  }
  return record as Base & Built<Builders>;
};
