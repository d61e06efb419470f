import { DAY_MS } from '@quorvelane/domain/durations';
import type { ColumnName, StoredRow, TableName } from '@quorvelane/domain/tables';
import { zoneOf } from '@quorvelane/reminder-messages';
import { changedColumnsOf } from '../restore/changedColumns.ts';
import { changedAt } from '../restore/deletedRows.ts';
import type { Services } from '../services.ts';
import { clinicOf } from '../store/clinicOf.ts';
import { perStore } from '../store/perStore.ts';
import type { WrittenRow } from '../sync/otherCurrencyAmounts.ts';

type Visit = StoredRow<'patient_appointments'>;
type Span = { from: string; until: string };

/** What can close a time: hours of the clinic and of the doctor; days on which it is closed, and absences. */
const CLOSING_TABLES = ['organization_work_schedules', 'member_work_schedules', 'member_blocked_times'] as const;
type ClosingTable = (typeof CLOSING_TABLES)[number];
type Closings = { [T in ClosingTable]: readonly StoredRow<T>[] };

const isClosing = (table: TableName) => CLOSING_TABLES.some((closing) => closing === table);

/**
 * More visits and closings than a large clinic has in the days that somebody closes. Each visit is compared with each
 * closing, and everybody else waits: whoever makes up thousands must not stop the server.
 */
const MOST_VISITS = 5000;
const MOST_CLOSINGS = 1000;

/** Visits whose time was closed after they were booked, and by what. Somebody who books into closed time knows it. */
const closedVisits = perStore(({ sqlite }) => {
  const insert = sqlite.prepare<[string, string, string]>('insert or ignore into closed_visits values (?, ?, ?)');
  const forget = sqlite.prepare<[string]>('delete from closed_visits where starts_at < ?');
  const select = sqlite
    .prepare<[string, string], string>(
      'select closed_by from closed_visits where patient_appointment_id = ? and starts_at = ?',
    )
    .pluck();
  const selectBetween = sqlite.prepare<[string, string, string], Visit>(`
    select * from patient_appointments
    where coalesce(status, 'scheduled') = 'scheduled' and starts_at > ? and starts_at < ? and exists (
      select 1 from patient_profiles where id = patient_profile_id and organization_id = ?
    )
    order by starts_at limit ${MOST_VISITS}
  `);
  return {
    add: ({ id, starts_at }: Visit, closedBy: string) => void insert.run(id, starts_at ?? '', closedBy),
    forgetUntil: (now: string) => void forget.run(now),
    of: ({ id, starts_at }: Visit) => select.all(id, starts_at ?? ''),
    between: (organizationId: string, { from, until }: Span) => selectBetween.all(from, until, organizationId),
  };
});

/** Visits are seldom booked farther ahead. */
const KEPT_DAYS = 366;

/** Closings as they were before they were changed or deleted, with the time in which they held. */
const formerClosings = perStore(({ sqlite }) => {
  const insert = sqlite.prepare<[string, string, string, string, string]>(
    'insert into former_closings (organization_id, table_name, closing, since, until) values (?, ?, ?, ?, ?)',
  );
  const forget = sqlite.prepare<[string]>('delete from former_closings where until < ?');
  const select = sqlite.prepare<[string, string], { closing: string; since: string; until: string }>(`
    select closing, since, until from former_closings
    where organization_id = ? and table_name = ? order by until desc limit ${MOST_CLOSINGS}
  `);
  return {
    add: (organizationId: string, { table, before }: WrittenRow, until: string) => {
      // Why somebody is away stays with the absence.
      const closing = JSON.stringify({ ...before, reason: undefined });
      insert.run(organizationId, table, closing, changedAt(before ?? {}), until);
    },
    forgetOld: () => void forget.run(new Date(Date.now() - KEPT_DAYS * DAY_MS).toISOString()),
    /** Gives those that held at a time. */
    of: <T extends ClosingTable>(organizationId: string, table: T): ((time: string) => StoredRow<T>[]) => {
      const all = select.all(organizationId, table).map((one) => ({ ...one, closing: JSON.parse(one.closing) }));
      return (time) => all.flatMap(({ closing, since, until }) => (since <= time && time < until ? closing : []));
    },
  };
});

/** Closures and absences in the days of these visits: a large clinic has thousands of other years. */
const blockedTimesNear = perStore(({ sqlite }) => {
  const select = sqlite.prepare<[string, string, string], StoredRow<'member_blocked_times'>>(`
    select * from member_blocked_times
    where organization_id = ? and coalesce(end_date, ends_at) >= ? and coalesce(start_date, starts_at) <= ?
    limit ${MOST_CLOSINGS}
  `);
  return (organizationId: string, visits: readonly Visit[]) => {
    const times = visits.map(({ starts_at }) => String(starts_at)).toSorted();
    const [first = '', last = first] = [times[0], times.at(-1)];
    // On the clinic's wall, it may be a day earlier or later.
    const until = first && new Date(Date.parse(last) + 2 * DAY_MS).toISOString();
    return select.all(organizationId, first.slice(0, 'yyyy-mm-dd'.length), until);
  };
});

/** What can close the times of these visits. */
const closingsOf = (
  { store, rows }: Pick<Services, 'store' | 'rows'>,
  organization_id: string,
  visits: readonly Visit[],
): Closings => ({
  organization_work_schedules: rows.find('organization_work_schedules', { organization_id }),
  member_work_schedules: rows
    .find('user_organization_associations', { organization_id })
    .flatMap(({ id }) => rows.find('member_work_schedules', { organization_association_id: id })),
  member_blocked_times: blockedTimesNear(store)(organization_id, visits),
});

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

/** Closures of the clinic, and absences of the doctor, have no table of their own. */
type Kind = 'closure' | 'absence' | 'organization_work_schedules' | 'member_work_schedules';

/**
 * What closes the time at which a visit begins: closures and absences by their ids, hours by the names of their tables.
 * A closure that begins during the visit doesn't count: the patient still finds the door open.
 */
const closedBy = (
  closings: Closings,
  { starts_at, assigned_organization_member_id: doctorId }: Visit,
  at: Clock,
): { id: string; kind: Kind }[] => {
  const blocked = closings.member_blocked_times.filter(
    (time) =>
      (!time.member_id || time.member_id === doctorId) &&
      (time.start_date
        ? time.start_date <= at.date && at.date < String(time.end_date)
        : String(time.starts_at) <= String(starts_at) && String(starts_at) < String(time.ends_at)),
  );
  const ofDoctor = closings.member_work_schedules.filter((row) => row.organization_association_id === doctorId);
  const isClinicClosed = isOutside(closings.organization_work_schedules, at);
  // No doctor has hours while the clinic is closed, so her own say nothing new then.
  const hours = [
    ...(isClinicClosed ? (['organization_work_schedules'] as const) : []),
    ...(isClinicClosed || isOutside(ofDoctor, at) ? (['member_work_schedules'] as const) : []),
  ];
  return [
    ...blocked.map(({ id, member_id }) => ({ id, kind: member_id ? ('absence' as const) : ('closure' as const) })),
    ...hours.map((kind) => ({ id: kind, kind })),
  ];
};

/** What is changed when a visit is given its time, and what when it is given its doctor. */
const TIME_COLUMNS: readonly ColumnName<'patient_appointments'>[] = ['starts_at', 'status'];
const DOCTOR_COLUMNS: typeof TIME_COLUMNS = [...TIME_COLUMNS, 'assigned_organization_member_id'];

/** Whether a visit that is ahead was given its time or doctor. */
const isBooked = ({ table, before, after }: WrittenRow, now: string) =>
  table === 'patient_appointments' &&
  (after?.status ?? 'scheduled') === 'scheduled' &&
  String(after?.starts_at ?? '') > now &&
  DOCTOR_COLUMNS.some((name) => after?.[name] !== before?.[name]);

/** Notes what closes a clinic's visits now, but did not when they were booked. */
const noteClosed = (services: Pick<Services, 'store' | 'rows'>, clinicId: string, visits: readonly Visit[]) => {
  const { store, rows } = services;
  const now = new Date().toISOString();
  const closings = closingsOf(services, clinicId, visits);
  const clockOf = clockIn(rows.read('organizations', clinicId)?.timezone);

  const closed = visits.flatMap((visit) => {
    const clock = clockOf(String(visit.starts_at));
    // One of each kind is enough: when it is taken back, the others are looked at again.
    const reasons = new Map(closedBy(closings, visit, clock).map(({ id, kind }) => [kind, id]));
    return [...reasons].map(([kind, id]) => ({ visit, clock, kind, id }));
  });
  if (closed.length === 0) return;

  const held = <T extends ClosingTable>(table: T) => {
    const formerAt = formerClosings(store).of(clinicId, table);
    const current = closings[table] as readonly StoredRow<T>[];
    return (time: string) => [...current.filter((row) => changedAt(row) <= time), ...formerAt(time)];
  };
  const hoursOfClinic = held('organization_work_schedules');
  const hoursOfMembers = held('member_work_schedules');
  const blockedTimes = held('member_blocked_times');
  const closingsAt = (time: string): Closings => ({
    organization_work_schedules: hoursOfClinic(time),
    member_work_schedules: hoursOfMembers(time),
    member_blocked_times: blockedTimes(time),
  });
  /** As the device says that changed it: work without a network arrives late. */
  const bookedAt = (visit: Visit, kind: Kind) => {
    const changeOf = changedColumnsOf(store).of('patient_appointments', visit);
    const columns = kind === 'absence' || kind === 'member_work_schedules' ? DOCTOR_COLUMNS : TIME_COLUMNS;
    const time =
      columns
        .map((name) => changeOf(name).changedAt)
        .toSorted()
        .at(-1) ?? '';
    // A device whose clock is fast. The server has corrected when the visit was added.
    return time > now ? String(visit.created_at) : time;
  };

  for (const { visit, clock, kind, id } of closed) {
    const known = closedBy(closingsAt(bookedAt(visit, kind)), visit, clock);
    if (!known.some((other) => other.kind === kind)) closedVisits(store).add(visit, id);
  }
};

/** When the visits ahead are whose times may have been closed or opened. */
const spanOf = (closings: readonly WrittenRow[], now: string): Span => {
  // Hours hold every week.
  if (closings.some(({ table }) => table !== 'member_blocked_times')) return { from: now, until: '9999' };
  const times = closings
    .flatMap(({ before, after }) => [before ?? [], after ?? []].flat())
    .flatMap((row) => [row.start_date ?? row.starts_at, row.end_date ?? row.ends_at])
    .map((time) => Date.parse(String(time ?? now)));
  // On the clinic's wall, a day may begin earlier or later.
  const [from, until] = [Math.min(...times) - DAY_MS, Math.max(...times) + DAY_MS].map((time) =>
    new Date(time).toISOString(),
  ) as [string, string];
  return { from: from > now ? from : now, until };
};

/**
 * Notes the visits ahead whose times were closed after they were booked. What counts is when people did both: either may
 * arrive late, from a device without a network.
 */
export const noteClosedVisits = (services: Pick<Services, 'store' | 'rows'>, written: Iterable<WrittenRow>) => {
  const { store, rows } = services;
  const now = new Date().toISOString();
  const byClinic = new Map<string, { closings: WrittenRow[]; visits: Visit[] }>();
  for (const change of written) {
    const row = (isClosing(change.table) || isBooked(change, now)) && (change.after ?? change.before);
    const clinicId = row && clinicOf(rows.read, change.table, row);
    if (!clinicId) continue;
    const changes = byClinic.get(clinicId) ?? { closings: [], visits: [] };
    byClinic.set(clinicId, changes);
    if (isClosing(change.table)) changes.closings.push(change);
    else changes.visits.push(rows.read('patient_appointments', row.id) as Visit);
  }
  for (const [clinicId, { closings, visits }] of byClinic) {
    if (closings.length === 0) {
      noteClosed(services, clinicId, visits);
      continue;
    }
    const times = closings.flatMap(({ after }) => (after ? changedAt(after) : [])).filter((time) => time <= now);
    // Deletions don't say when they were made.
    const until = times.toSorted().at(-1) ?? now;
    formerClosings(store).forgetOld();
    for (const change of closings) if (change.before) formerClosings(store).add(clinicId, change, until);
    closedVisits(store).forgetUntil(now);
    const others = closedVisits(store).between(clinicId, spanOf(closings, now));
    noteClosed(services, clinicId, [...visits, ...others]);
  }
};

/** Whether the visit's time was closed after it was booked, and still is. */
export const isVisitClosed = (
  services: Pick<Services, 'store' | 'rows'>,
  visit: Visit,
  { id, timezone }: StoredRow<'organizations'>,
): boolean => {
  const noted = closedVisits(services.store).of(visit);
  if (noted.length === 0) return false;
  const reasons = closedBy(closingsOf(services, id, [visit]), visit, clockIn(timezone)(String(visit.starts_at)));
  return reasons.some((reason) => noted.includes(reason.id));
};
