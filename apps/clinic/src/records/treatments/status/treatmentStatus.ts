import { HOUR_MS } from '@quorvelane/domain/durations';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, type RawBuilder, sql } from 'kysely';
import { dateAtCurrentLocalTimeToPlainDate, type PlainDate, plainDateTimeToISO } from '#/utils/plainDates';

/** The statuses of a treatment. They are not stored, but follow from its start and end. */
export const TREATMENT_STATUS_VALUES = ['upcoming', 'ongoing', 'done'] as const;
export type TreatmentStatus = (typeof TREATMENT_STATUS_VALUES)[number];

export const TREATMENT_STATUS_LABELS: Readonly<Record<TreatmentStatus, string>> = {
  upcoming: 'قادمة',
  ongoing: 'جارية',
  done: 'منتهية',
};

type Moment = string | Date | null | undefined;
export type TreatmentDates = { starts_at?: Moment; ends_at?: Moment };

/** A moment in milliseconds; undefined if it is missing or invalid. */
export const timeOf = (moment: Moment): number | undefined => {
  const time = moment ? new Date(moment).getTime() : Number.NaN;
  return Number.isNaN(time) ? undefined : time;
};

export const getTreatmentStatus = ({ starts_at, ends_at }: TreatmentDates, now = new Date()): TreatmentStatus => {
  const [start, end, time] = [timeOf(starts_at), timeOf(ends_at), now.getTime()];
  if (start === undefined && end === undefined) return 'upcoming';
  if (end !== undefined && end <= time) return 'done';
  return start === undefined || start <= time ? 'ongoing' : 'upcoming';
};

/** The current time, to which queries compare the dates. */
export const getTreatmentStatusBoundary = (now = new Date()): string => now.toISOString();

/**
 * The current time by SQLite's clock, for live queries: as a parameter, each new value would restart them, and a
 * rounded one would call a treatment that begins just now "upcoming".
 */
export const NOW = sql<string>`strftime('%Y-%m-%dT%H:%M:%fZ', 'now')`;

/** The current time, rounded down to the minute. */
export const getTreatmentStatusQueryBoundary = (now = new Date()): string =>
  new Date(new Date(now).setSeconds(0, 0)).toISOString();

const TREATMENT_DATE_COLUMNS = { startsAt: 'treatments.starts_at', endsAt: 'treatments.ends_at' };

/** A time as stored, or an SQL expression for one. */
type Instant = string | RawBuilder<string>;

const statusPredicate = (status: TreatmentStatus, at: Instant, columns: typeof TREATMENT_DATE_COLUMNS) => {
  // The unary plus keeps SQLite from the indexes of dates, which do not help: nearly all treatments have one status.
  const [start, end] = [sql`+${sql.ref(columns.startsAt)}`, sql`+${sql.ref(columns.endsAt)}`];
  switch (status) {
    case 'upcoming':
      return sql`(${start} is null and ${end} is null) or (${start} > ${at} and (${end} is null or ${end} > ${at}))`;
    case 'ongoing':
      return sql`(${start} <= ${at} and (${end} is null or ${end} > ${at})) or (${start} is null and ${end} > ${at})`;
    case 'done':
      return sql`${end} <= ${at}`;
  }
};

/** `getTreatmentStatus` as an SQL condition: whether a treatment has one of the statuses at the given time. */
export const treatmentStatusesPredicate = (
  statuses: readonly TreatmentStatus[],
  at: Instant,
  columns = TREATMENT_DATE_COLUMNS,
): RawBuilder<boolean> =>
  statuses.length > 0
    ? sql`(${sql.join(
        statuses.map((status) => statusPredicate(status, at, columns)),
        sql` or `,
      )})`
    : sql`(1 = 0)`;

const dateFieldProps = (time: { hour: number; minute: number; second: number }) => ({
  format: dateAtCurrentLocalTimeToPlainDate,
  parse: (date: PlainDate | null) => date && plainDateTimeToISO(date.toPlainDateTime(time)),
});

/** Props for the date fields: a treatment starts at the beginning of its first day and ends at the end of its last. */
export const treatmentStartsAtFieldProps = dateFieldProps({ hour: 0, minute: 0, second: 0 });
export const treatmentEndsAtFieldProps = dateFieldProps({ hour: 23, minute: 59, second: 59 });

/** The dates to change so that a treatment has the given status from now on. */
const datesFor = (target: TreatmentStatus, start: number | undefined, now: number) => {
  const at = (time: number) => new Date(time).toISOString();
  switch (target) {
    case 'upcoming':
      return { starts_at: null, ends_at: null };
    case 'ongoing':
      return { starts_at: at(Math.min(start ?? now, now)), ends_at: null };
    case 'done':
      return { ...(start !== undefined && start > now && { starts_at: at(now - HOUR_MS) }), ends_at: at(now) };
  }
};

/** Changes a treatment's dates to match a status. Resolves to the event to track; null for an unknown status. */
export const applyTreatmentStatusChange = async (
  db: Kysely<ClinicDatabase>,
  { id, starts_at }: { id: string; starts_at?: Moment },
  target: TreatmentStatus,
): Promise<`treatment:marked_${TreatmentStatus}` | null> => {
  if (!TREATMENT_STATUS_VALUES.includes(target)) return null;
  const now = new Date();
  await db
    .updateTable('treatments')
    .set({ ...datesFor(target, timeOf(starts_at), now.getTime()), updated_at: now.toISOString() })
    .where('id', '=', id)
    .execute();
  return `treatment:marked_${target}`;
};
