/*
 * Turns stored rows into the week that the form edits, and a week back into rows. Both ways
 * normalize the periods of each day, so unusable ones drop out and overlapping ones are joined.
 * Having no rows means something different for each reader: a proposed week for the clinic's
 * editor, a closed week for the stored clinic, and a member who follows the clinic.
 */
import type { StoredHours } from '../weeklyHours';
import type { WeekdayName } from '../workPeriods';
import { normalizeDaySegments } from './daySegments';
import {
  closedWeek,
  DAY_ORDER,
  dayScheduleOf,
  defaultScheduleFormValues,
  newSegmentId,
  parsePlainTime,
  plainTimeToTimeString,
  type ScheduleFormValues,
  type ScheduleSegment,
  type ScheduleSubject,
} from './scheduleWeek';

type Rows = readonly (StoredHours & { id: string })[];

/**
 * The name of the day must match exactly; rows with another spelling or with null belong to no day
 * and are dropped.
 */
const segmentsOf = (rows: Rows, day: WeekdayName): ScheduleSegment[] =>
  rows
    .filter(({ day_of_week }) => day_of_week === day)
    .map(({ id, starts_at, ends_at }) => ({
      id,
      start: parsePlainTime(starts_at),
      end: parsePlainTime(ends_at),
    }));

/** The stored week; without any rows, the one that is proposed. */
const rowsToFormValues = (rows: Rows): ScheduleFormValues =>
  rows.length === 0
    ? defaultScheduleFormValues()
    : { days: DAY_ORDER.map((day) => dayScheduleOf(day, normalizeDaySegments(segmentsOf(rows, day)))) };

/** The clinic as it is edited: one without hours gets proposed ones. */
export const orgSubject = (rows: Rows): ScheduleSubject => ({ memberId: null, ...rowsToFormValues(rows) });

/** The clinic as it is stored. */
export const orgStoredSubject = (rows: Rows): ScheduleSubject =>
  rows.length === 0 ? { memberId: null, days: closedWeek() } : orgSubject(rows);

/**
 * A single row is enough to stop following the clinic, even if no usable period comes of it.
 */
export const memberSubject = (memberId: string, rows: Rows): ScheduleSubject =>
  rows.length === 0
    ? { memberId, days: closedWeek(), followsClinic: true }
    : { memberId, ...rowsToFormValues(rows), followsClinic: false };

/** The periods of the open days, ready to be stored. Whoever follows the clinic has none. */
export const weekToRows = ({ days, followsClinic }: ScheduleFormValues & Pick<ScheduleSubject, 'followsClinic'>) => {
  if (followsClinic) return [];
  const used = new Set<string>();
  return days
    .filter(({ status }) => status === 'open')
    .flatMap(({ day, segments }) =>
      normalizeDaySegments(segments).map((segment) => {
        // The set spans the whole week: if two days hold a period with the same id, the first
        // keeps it and the next gets a new one. Other ids stay, so an unchanged week gives the
        // same rows again.
        const id = used.has(segment.id) ? newSegmentId() : segment.id;
        used.add(id);
        return {
          id,
          day_of_week: day,
          starts_at: plainTimeToTimeString(segment.start),
          ends_at: plainTimeToTimeString(segment.end),
        };
      }),
    );
};

export const formValuesToRows = (week: ScheduleFormValues, organization_id: string) =>
  weekToRows(week).map((row) => ({ ...row, organization_id }));

/**
 * The clinic's subject has no `memberId` and gives no rows here.
 */
export const memberFormValuesToRows = (subject: ScheduleSubject) => {
  const { memberId } = subject;
  return memberId ? weekToRows(subject).map((row) => ({ ...row, organization_association_id: memberId })) : [];
};
