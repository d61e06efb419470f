import { instantsOfRange, type PlainDate, plainDateFromStored } from '../../../utils/plainDates';

/** Means that nothing is narrowed, and brings that about. */
export const RESET_VALUE = 'reset';
export const DOCTOR_PREFIX = 'doctor.';
export const NO_DOCTOR_VALUE = `${DOCTOR_PREFIX}__none__`;

export const listOrNull = <Item>(items: readonly Item[]) => (items.length > 0 ? [...items] : null);

/** What stands behind the prefix, in the order of choosing. */
export const valuesAfter = (prefix: string, selection: readonly string[]) =>
  selection.filter((value) => value.startsWith(prefix)).map((value) => value.slice(prefix.length));

export const pillSelectionFromDoctors = (ids: readonly (string | null)[] | null) =>
  (ids ?? []).map((id) => (id === null ? NO_DOCTOR_VALUE : DOCTOR_PREFIX + id));

/** Null when none is chosen; null among them: nobody is assigned. */
export const doctorsFromPillSelection = (selection: readonly string[]) =>
  listOrNull(valuesAfter(DOCTOR_PREFIX, selection).map((id) => (DOCTOR_PREFIX + id === NO_DOCTOR_VALUE ? null : id)));

type Days = { start: PlainDate; end: PlainDate };
type Dated = { startDate: string | null; endDate: string | null };

/** The days on which the treatments began; null unless both are set. */
export const startDateRange = ({ startDate, endDate }: Dated): Days | null => {
  const [start, end] = [plainDateFromStored(startDate), plainDateFromStored(endDate)];
  return start && end && { start, end };
};

export const withStartDateRange = <Filters extends Dated>(filters: Filters, range: Days | null): Filters => {
  const { start, end } = instantsOfRange(range);
  return { ...filters, startDate: start, endDate: end };
};
