type Keys = Readonly<Record<string, string>>;
type ByUrlKey<Values, Named extends Keys> = {
  [Field in keyof Values as Field extends keyof Named ? Named[Field] : Field]: Values[Field];
};

const rename = (values: object, names: ReadonlyMap<string, string>) =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [names.get(name) ?? name, value]));

/**
 * For filters whose fields have other names in the address. A field that isn't listed has the same name there.
 *
 *     const { toUrl, fromUrl } = createUrlKeys({ patientIds: 'patient' });
 *     const parsers = toUrl({ patientIds: parseAsUUIDArray, archived: parseAsBoolean });
 *     fromUrl<PatientFilters>(useUrlState(parsers)[0]);
 */
export const createUrlKeys = <const Named extends Keys>(keys: Named) => {
  const urlKeys = new Map(Object.entries(keys));
  const fields = new Map(Object.entries(keys).map(([field, key]) => [key, field]));
  return {
    toUrl: <Values extends object>(values: Values) => rename(values, urlKeys) as ByUrlKey<Values, Named>,
    fromUrl: <Values extends object>(state: ByUrlKey<Values, Named>) => rename(state, fields) as Values,
  };
};
