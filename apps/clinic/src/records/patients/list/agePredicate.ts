import { type RawBuilder, sql } from 'kysely';
import { AGE_PRESET_RANGES, type PatientFilters } from './patientFilters';

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** Today's date some years ago. It may not exist, as 29 February, but still compares correctly as text. */
const yearsAgo = (years: number, now: Date) =>
  `${String(now.getFullYear() - years).padStart(4, '0')}-${twoDigits(now.getMonth() + 1)}-${twoDigits(now.getDate())}`;

/** The range of birth dates for two ages, both inclusive: later than `after`, up to and including `until`. */
export const getAgeRangeDates = ({ min, max }: { min: number; max: number | null }, now = new Date()) => ({
  after: max === null ? null : yearsAgo(max + 1, now),
  until: yearsAgo(min, now),
});

const born = sql.ref('patient_profiles.date_of_birth');
/** Imported dates may not exist, such as 31 February. They count as unknown. */
const isReal = sql`date(${born}) = ${born}`;
export const isAgeUnknown = sql<boolean>`(${isReal}) is not true`;

/** The condition for the selected ages; undefined without a filter by age. */
export const getAgePredicate = (
  { ageBands = [], ageRange, unsetDob }: PatientFilters,
  now = new Date(),
): RawBuilder<boolean> | undefined => {
  const ranges = [...ageBands.map((band) => AGE_PRESET_RANGES[band]), ...(ageRange ? [ageRange] : [])];
  const accepted = ranges.map((range) => {
    const { after, until } = getAgeRangeDates(range, now);
    const isYoungEnough = after === null ? sql`` : sql`and ${born} > ${after}`;
    return sql`(${born} <= ${until} ${isYoungEnough} and ${isReal})`;
  });
  if (unsetDob || ageRange?.includeUnsetDob) accepted.push(isAgeUnknown);
  return accepted.length > 0 ? sql`(${sql.join(accepted, sql` or `)})` : undefined;
};
