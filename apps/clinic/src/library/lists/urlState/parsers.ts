import { type UrlParser, withDefault } from './UrlParser';

const twoDigits = (value: number) => String(value).padStart(2, '0');

export const parseAsString: UrlParser<string> = { parse: (text) => text, serialize: (text) => text };

export const parseAsInteger: UrlParser<number> = {
  parse: (text) => (/^-?\d+$/.test(text) ? Number(text) : null),
  serialize: String,
};

/** A switch that is off unless the address says "true". */
export const parseAsBoolean = withDefault<boolean>({ parse: (text) => text === 'true', serialize: String }, false);

/** Texts that people wrote, as items of a list. Their own commas are escaped. */
export const parseAsListedName: UrlParser<string> = {
  parse: (text) => text.replace(/~[~c]/g, (escaped) => (escaped === '~c' ? ',' : '~')),
  serialize: (name) => name.replace(/[~,]/g, (sign) => (sign === ',' ? '~c' : '~~')),
};

/** Items joined by commas; those that are none are dropped. */
export const createListParser = <Item>(item: UrlParser<Item>): UrlParser<Item[]> => ({
  parse: (text) => text.split(',').flatMap((piece) => item.parse(piece) ?? []),
  serialize: (items) => items.map(item.serialize).join(','),
});

export const createEnumParser = <const Value extends string>(values: readonly Value[]): UrlParser<Value> => ({
  parse: (text) => values.find((value) => value === text) ?? null,
  serialize: (value) => value,
});

export const createEnumArrayParser = <const Value extends string>(values: readonly Value[]) =>
  createListParser(createEnumParser(values));

/** Parts beyond their range carry over into the next: 30 February is the first or second of March. */
const localDate = (year: number, month: number, day: number, ...time: number[]) => {
  const date = new Date(2000, 0, 1);
  date.setFullYear(year, month - 1, day);
  const [hours = 0, minutes = 0, seconds = 0] = time;
  date.setHours(hours, minutes, seconds, 0);
  return date;
};

const DATE = String.raw`(\d{4})-(\d{2})-(\d{2})`;
const TIME = String.raw`(\d{2}):(\d{2})(?::(\d{2}))?`;
const numbersIn = (text: string, pattern: string) =>
  new RegExp(`^${pattern}$`)
    .exec(text)
    ?.slice(1)
    .map((digits) => Number(digits ?? 0)) as [number, number, number, ...number[]] | undefined;

/** A calendar date, as the local time at which it begins. */
export const parseAsDateOnly: UrlParser<Date> = {
  parse: (text) => {
    const parts = numbersIn(text, DATE);
    return parts ? localDate(...parts) : null;
  },
  serialize: (date) =>
    [String(date.getFullYear()).padStart(4, '0'), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-'),
};

export type TimeOfDay = { hours: number; minutes: number; seconds: number };

export const parseAsTimeOnly: UrlParser<TimeOfDay> = {
  parse: (text) => {
    const [hours = 24, minutes = 0, seconds = 0] = numbersIn(text, TIME) ?? [];
    return hours > 23 || minutes > 59 || seconds > 59 ? null : { hours, minutes, seconds };
  },
  serialize: ({ hours, minutes, seconds }) =>
    [hours, minutes, ...(seconds === 0 ? [] : [seconds])].map(twoDigits).join(':'),
};

export const parseAsDateTime: UrlParser<Date> = {
  parse: (text) => {
    const parts = numbersIn(text, `${DATE}T${TIME}`);
    return parts ? localDate(...parts) : null;
  },
  serialize: (date) => {
    const time = { hours: date.getHours(), minutes: date.getMinutes(), seconds: date.getSeconds() };
    return `${parseAsDateOnly.serialize(date)}T${parseAsTimeOnly.serialize(time)}`;
  },
};

/** A calendar date in the address, kept as the instant at which it begins here. */
export const parseDateOnlyStringAsDateISOString: UrlParser<string> = {
  parse: (text) => parseAsDateOnly.parse(text)?.toISOString() ?? null,
  serialize: (instant) => parseAsDateOnly.serialize(new Date(instant)),
};

const UUID =
  /^([\da-f]{8}-[\da-f]{4}-[1-8][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}|0{8}(-0{4}){3}-0{12}|f{8}(-f{4}){3}-f{12})$/;

export const parseAsUUID: UrlParser<string> = {
  parse: (text) => {
    const id = text.toLowerCase();
    return UUID.test(id) ? id : null;
  },
  serialize: (id) => id.toLowerCase(),
};

const NONE = '__empty__';

/** Ids, and null for "none", as in a filter for rows that nobody is assigned to. */
export const parseAsNullableUUIDArray: UrlParser<(string | null)[]> = {
  parse: (text) => {
    const items = text.split(',').flatMap((piece) => (piece === NONE ? [null] : (parseAsUUID.parse(piece) ?? [])));
    return items.length > 0 ? items : null;
  },
  serialize: (items) => items.map((id) => (id === null ? NONE : parseAsUUID.serialize(id))).join(','),
  eq: (one, other) => one === other || (one.length === other.length && one.every((id, index) => id === other[index])),
};
