import { observable } from '@legendapp/state';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { timeZone$ } from '#/library/locale/deviceLocale';
import { createLogger } from '#/library/logging/createLogger';
import { appointmentsInWindow } from '#/records/appointments/appointmentsInWindow';
import { resolveTimeZone } from '#/records/appointments/scheduling/context/resolveTimeZone';
import { blockedTimeInterval, toSchedulingBlockedTime } from '#/records/schedules/blockedTimes';
import type { Interval } from '#/records/schedules/interval';
import { isWithinOneOf } from '#/records/schedules/intervals';
import { openWindowsForRange } from '#/records/schedules/openWindows';
import { type LeftOutMember, membersLeftOut } from '#/records/schedules/week/membersLeftOut';
import type { ScheduleSubject, SchedulesFormValues } from '#/records/schedules/week/scheduleWeek';
import { dirtySubjectIndexes } from '#/records/schedules/week/subjectIndexes';
import { weekToRows } from '#/records/schedules/week/weekRows';
import { toWeeklyHours } from '#/records/schedules/weeklyHours';
import { sayCount } from '#/utils/sayCount';

type Db = Kysely<ClinicDatabase>;

/** A visit as it was when its time was closed. If it has been moved since, it is no longer affected. */
export type ClosedVisit = {
  id: string;
  startsAt: string | null;
  /** The doctor who is away; null where the clinic is closed. */
  awayId: string | null;
};

type ClosedVisits = {
  isOpen: boolean;
  /** The visits to reschedule, since their time was closed. */
  visits: readonly ClosedVisit[];
  /** Whose own hours must be changed, since the clinic's were. */
  members: readonly LeftOutMember[];
  /** The hours before they were changed; null where something else closed the time. */
  hoursBefore: SchedulesFormValues | null;
};

const NOTHING: Omit<ClosedVisits, 'isOpen'> = { visits: [], members: [], hoursBefore: null };

/** What no longer fits into the time in which the clinic, or a doctor, works. */
export const closedVisits$ = observable<ClosedVisits>({ isOpen: false, ...NOTHING });

export const hideClosedVisits = () => closedVisits$.isOpen.set(false);

export const showClosedVisits = (visits: readonly ClosedVisit[]) => {
  if (visits.length > 0) closedVisits$.set({ ...NOTHING, isOpen: true, visits });
};

const WORDS = { one: 'موعد واحد', two: 'موعدان', few: 'مواعيد', many: 'موعدًا', other: 'موعد' };
export const sayVisitCount = (count: number, format: (count: number) => string) => sayCount(count, WORDS, format);

/** How far ahead visits are searched; nobody books farther. */
const LONGEST_AHEAD_MS = 3 * 366 * DAY_MS;

/** The coming visits in an interval; only those of `doctorId`, if given. */
const findVisits = async (db: Db, organizationId: string, { start, end }: Interval, doctorId: string | null) => {
  const from = Math.max(start, Date.now());
  if (!(end > from)) return [];
  // A visit that only touches the closed time doesn't count.
  const window = { start: new Date(from + 1), end: new Date(end - 1) };
  const whose = { statuses: ['scheduled' as const], assignedOrganizationMemberIds: doctorId ? [doctorId] : null };
  return appointmentsInWindow(db, window, whose, organizationId)
    .select(['patient_appointments.id', 'patient_appointments.starts_at', 'patient_appointments.ends_at'])
    .orderBy('patient_appointments.starts_at')
    .execute();
};

const zone = () => timeZone$.peek() ?? resolveTimeZone();

const logger = createLogger('ClosedVisits');
/** Only logs the error: the closed time itself has been stored. */
const tellFailure = (error: unknown) => {
  logger.error('The visits in a closed time were not found', error);
  return [];
};

const findIn = async (db: Db, blockedTimeId: string): Promise<ClosedVisit[]> => {
  const row = await db
    .selectFrom('member_blocked_times')
    .selectAll()
    .where('id', '=', blockedTimeId)
    .executeTakeFirst();
  if (!row?.organization_id) return [];
  const closed = blockedTimeInterval(toSchedulingBlockedTime(row, zone()), zone());
  const visits = await findVisits(db, row.organization_id, closed, row.member_id);
  return visits.map(({ id, starts_at }) => ({ id, startsAt: starts_at, awayId: row.member_id }));
};

/** The coming visits in a closed time, or in the absence of their doctor. */
export const findVisitsIn = (db: Db, blockedTimeId: string) => findIn(db, blockedTimeId).catch(tellFailure);

/** Lists the visits in a time that has just been closed, if there are any. */
export const showVisitsIn = async (db: Db, blockedTimeId: string): Promise<void> =>
  showClosedVisits(await findVisitsIn(db, blockedTimeId));

/** Whether a visit lies in somebody's working hours. Without any hours, every time counts. */
const isWorking = (week: ScheduleSubject | undefined, visit: Interval) => {
  const hours = week ? weekToRows(week).map(toWeeklyHours) : [];
  return hours.length === 0 || isWithinOneOf(openWindowsForRange(hours, zone(), visit.start, visit.end), visit);
};

type Change = Record<'stored' | 'values', SchedulesFormValues>;

const findOutside = async (db: Db, organizationId: string, { stored, values }: Change): Promise<ClosedVisit[]> => {
  const now = Date.now();
  const closed = new Map<string, ClosedVisit>();
  for (const index of dirtySubjectIndexes(stored, values)) {
    const after = values.subjects[index];
    const awayId = after?.memberId ?? null;
    const before = stored.subjects.find(({ memberId }) => memberId === awayId);
    const visits = await findVisits(db, organizationId, { start: now, end: now + LONGEST_AHEAD_MS }, awayId);
    for (const { id, starts_at, ends_at } of visits) {
      const visit = { start: Date.parse(starts_at ?? ''), end: Date.parse(ends_at ?? '') };
      const isLeftOut = isWorking(before, visit) && !isWorking(after, visit);
      if (isLeftOut && !closed.has(id)) closed.set(id, { id, startsAt: starts_at, awayId });
    }
  }
  return [...closed.values()];
};

/**
 * Lists the visits that fall outside the working hours since these were changed, and the members whose own hours do.
 * The hours can be corrected from the open list, which then shows what is left.
 */
export const showVisitsOutside = async (db: Db, organizationId: string, { stored, values }: Change): Promise<void> => {
  const { isOpen, hoursBefore } = closedVisits$.peek();
  const before = (isOpen && hoursBefore) || stored;
  const members = membersLeftOut(before, values);
  const visits = await findOutside(db, organizationId, { stored: before, values }).catch(tellFailure);
  if (visits.length + members.length > 0) closedVisits$.set({ isOpen: true, visits, members, hoursBefore: before });
  else hideClosedVisits();
};
