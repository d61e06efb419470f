import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { zoneOf } from '@quorvelane/reminder-messages';
import type { Services } from '../services.ts';
import { clinicOf } from '../store/clinicOf.ts';
import { perStore } from '../store/perStore.ts';
import type { Rows } from '../store/rows.ts';
import type { WrittenRow } from '../sync/otherCurrencyAmounts.ts';

type Visit = Pick<StoredRow<'patient_appointments'>, 'id' | 'starts_at' | 'assigned_organization_member_id'>;

/** What can close a time: hours of the clinic and of the doctor; days on which it is closed, and absences. */
type ClosingTable = 'organization_work_schedules' | 'member_work_schedules' | 'member_blocked_times';
type Closings = { [T in ClosingTable]: readonly StoredRow<T>[] };

const CLOSING_TABLES: ReadonlySet<TableName> = new Set<ClosingTable>([
  'organization_work_schedules',
  'member_work_schedules',
  'member_blocked_times',
]);

/** Visits whose time was closed after they were booked, and by what. Somebody who books into closed time knows it. */
const closedVisits = perStore(({ sqlite }) => {
  const insert = sqlite.prepare<[string, string, string]>('insert or ignore into closed_visits values (?, ?, ?)');
  const forget = sqlite.prepare<[string]>('delete from closed_visits where starts_at < ?');
  const select = sqlite
    .prepare<[string, string], string>(
      'select closed_by from closed_visits where patient_appointment_id = ? and starts_at = ?',
    )
    .pluck();
  const selectAhead = sqlite.prepare<[string, string], Visit>(`
    select id, starts_at, assigned_organization_member_id from patient_appointments
    where coalesce(status, 'scheduled') = 'scheduled' and starts_at > ? and exists (
      select 1 from patient_profiles where id = patient_profile_id and organization_id = ?
    )
  `);
  return {
    add: ({ id, starts_at }: Visit, closedBy: string) => void insert.run(id, starts_at ?? '', closedBy),
    forgetUntil: (now: string) => void forget.run(now),
    of: ({ id, starts_at }: Visit) => select.all(id, starts_at ?? ''),
    ahead: (organizationId: string, now: string) => selectAhead.all(now, organizationId),
  };
});

const closingsOf = (rows: Rows, organization_id: string): Closings => ({
  organization_work_schedules: rows.find('organization_work_schedules', { organization_id }),
  member_work_schedules: rows
    .find('user_organization_associations', { organization_id })
    .flatMap(({ id }) => rows.find('member_work_schedules', { organization_association_id: id })),
  member_blocked_times: rows.find('member_blocked_times', { organization_id }),
});

/** The closings as they were before these rows were written. */
const closingsBefore = (now: Closings, written: readonly WrittenRow[]): Closings => {
  const rowsBefore = <T extends ClosingTable>(table: T) => {
    const changes = written.filter((row) => row.table === table);
    const changed = new Set(changes.map(({ before, after }) => (after ?? before)?.id));
    const former = changes.flatMap(({ before }) => before ?? []) as unknown as Closings[T];
    return [...now[table].filter(({ id }) => !changed.has(id)), ...former];
  };
  return {
    organization_work_schedules: rowsBefore('organization_work_schedules'),
    member_work_schedules: rowsBefore('member_work_schedules'),
    member_blocked_times: rowsBefore('member_blocked_times'),
  };
};

const isOutside = (hours: readonly StoredRow<'organization_work_schedules' | 'member_work_schedules'>[], at: Clock) =>
  hours.length > 0 &&
  !hours.some(
    ({ day_of_week, starts_at, ends_at }) =>
      day_of_week === at.weekday && String(starts_at) <= at.time && at.time < String(ends_at),
  );

/** "2026-03-10", "tuesday", "12:00:00". */
type Clock = { date: string; weekday: string; time: string };

/** Converts instants to the clinic's local time. */
const clockIn = (timezone: string | null | undefined) => {
  // Swedish writes dates so that they sort.
  const format = new Intl.DateTimeFormat('sv-SE', {
    timeZone: zoneOf(timezone),
    dateStyle: 'short',
    timeStyle: 'medium',
  });
  const weekdays = new Intl.DateTimeFormat('en', { timeZone: 'UTC', weekday: 'long' });
  return (instant: string): Clock => {
    const [date = '', time = ''] = format.format(new Date(instant)).split(' ');
    return { date, time, weekday: weekdays.format(new Date(date)).toLowerCase() };
  };
};

/**
 * What closes the time at which a visit begins: the ids of closures and absences, and the names of the tables of hours.
 * A closure that begins during the visit doesn't count: the patient still finds the door open.
 */
const closedBy = (closings: Closings, { starts_at, assigned_organization_member_id: doctorId }: Visit, at: Clock) => {
  const blocked = closings.member_blocked_times.filter(
    ({ member_id, ...time }) =>
      (!member_id || member_id === doctorId) &&
      (time.start_date
        ? time.start_date <= at.date && at.date < String(time.end_date)
        : String(time.starts_at) <= String(starts_at) && String(starts_at) < String(time.ends_at)),
  );
  const ofDoctor = closings.member_work_schedules.filter((row) => row.organization_association_id === doctorId);
  return [
    ...blocked.map(({ id }) => id),
    ...(isOutside(closings.organization_work_schedules, at) ? ['organization_work_schedules'] : []),
    ...(isOutside(ofDoctor, at) ? ['member_work_schedules'] : []),
  ];
};

/** Notes the visits ahead whose times the written rows have closed. */
export const noteClosedVisits = ({ store, rows }: Pick<Services, 'store' | 'rows'>, written: Iterable<WrittenRow>) => {
  const byClinic = new Map<string, WrittenRow[]>();
  for (const change of written) {
    const row = CLOSING_TABLES.has(change.table) && (change.after ?? change.before);
    const clinicId = row && clinicOf(rows.read, change.table, row);
    if (clinicId) byClinic.set(clinicId, [...(byClinic.get(clinicId) ?? []), change]);
  }
  const visits = closedVisits(store);
  const now = new Date().toISOString();
  for (const [clinicId, changes] of byClinic) {
    visits.forgetUntil(now);
    const closings = closingsOf(rows, clinicId);
    const former = closingsBefore(closings, changes);
    const clockOf = clockIn(rows.read('organizations', clinicId)?.timezone);
    for (const visit of visits.ahead(clinicId, now)) {
      const clock = clockOf(String(visit.starts_at));
      const known = closedBy(former, visit, clock);
      for (const reason of closedBy(closings, visit, clock)) if (!known.includes(reason)) visits.add(visit, reason);
    }
  }
};

/** Whether the visit's time was closed after it was booked, and still is. */
export const isVisitClosed = (
  { store, rows }: Pick<Services, 'store' | 'rows'>,
  visit: Visit,
  { id, timezone }: StoredRow<'organizations'>,
): boolean => {
  const noted = closedVisits(store).of(visit);
  if (noted.length === 0) return false;
  const reasons = closedBy(closingsOf(rows, id), visit, clockIn(timezone)(String(visit.starts_at)));
  return reasons.some((reason) => noted.includes(reason));
};
