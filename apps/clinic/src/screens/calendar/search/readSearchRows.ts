/*
 * Turns the items found by the search into full rows for display. They are split by kind, each
 * kind present is read with one query, and the rows meet in a map under keys that differ between
 * kinds. The queries don't sort, so the order is restored at the end from the found list. A reader
 * selects just the columns that its kind has; the others are filled with nulls.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { type Kysely, sql } from 'kysely';
import { namesakeNumberExpr } from '#/records/patients/namesakes/namesakeSql';
import { treatmentServiceNameExpr } from '#/records/services/treatmentTypeNames';
import type { CalendarItemKind } from '../items/calendarItemKinds';
import type { CalendarSearchRow } from './CalendarSearchRow';
import type { FoundItem } from './findCalendarItems';

type Db = Kysely<ClinicDatabase>;
/**
 * A reader may leave out columns but not the key, without which its row couldn't be matched to the
 * found item.
 */
type Values = Partial<CalendarSearchRow> & Pick<CalendarSearchRow, 'key'>;

/**
 * Spread before a reader's values, so that these win and the columns it didn't select are null,
 * not undefined. `item_type` and `key` are missing here, so the compiler demands them where a row
 * is built.
 */
const NOTHING: Omit<CalendarSearchRow, 'item_type' | 'key'> = {
  starts_at: null,
  ends_at: null,
  is_all_day: null,
  start_date: null,
  end_date: null,
  notes: null,
  member_first_name: null,
  member_last_name: null,
  member_user_id: null,
  assigned_organization_member_id: null,
  status: null,
  canceled_at: null,
  patient_first_name: null,
  patient_last_name: null,
  patient_number: null,
  patient_archived_at: null,
  patient_profile_id: null,
  treatment_id: null,
  treatment_type_id: null,
  treatment_type_name: null,
  treatment_notes: null,
  assigned_chair_id: null,
  chair_name: null,
  chair_color: null,
  title: null,
  completed_at: null,
  calendar_id: null,
  calendar_color: null,
  is_of_named: 0,
  is_similar: 0,
};

/** A person's names. These are subqueries, since a join by the user's id would read all people for every row. */
const person = (user: string) => {
  // `user` names a column of the outer query, such as `member.user_id`, so the calling query must
  // have that table. If the column is null, nothing equals it and the name is null.
  const name = (column: 'first_name' | 'last_name') =>
    sql<string | null>`(select ${sql.ref(column)} from user_profiles where user_id = ${sql.ref(user)} limit 1)`;
  return [name('first_name').as('member_first_name'), name('last_name').as('member_last_name')] as const;
};

/** The treatment's own notes, followed by those that were added later. */
const treatmentNotes = sql<string | null>`nullif(trim(coalesce(treatments.notes, '') || char(10) || coalesce(
  (select group_concat(body, char(10)) from treatment_notes where treatment_id = treatments.id), ''), char(10)), '')`;

/**
 * Must build the same text as `keyOf`: the prefix `task-` and the id `call` give `task-call`. If
 * the two differ, the lookup misses and the item is dropped without an error.
 */
const keyed = (prefix: string, id: string) => sql<string>`${sql.lit(prefix)} || ${sql.ref(id)}`.as('key');

const readers: Readonly<Record<CalendarItemKind, (db: Db, ids: readonly string[]) => Promise<Values[]>>> = {
  // Left joins keep an appointment that has no treatment, chair or doctor, or whose patient has no
  // row in the database. The key is the bare id, without a prefix.
  appointment: (db, ids) =>
    db
      .selectFrom('patient_appointments as item')
      .leftJoin('patient_profiles', 'patient_profiles.id', 'item.patient_profile_id')
      .leftJoin('treatments', 'treatments.id', 'item.treatment_id')
      .leftJoin('chairs', 'chairs.id', 'item.assigned_chair_id')
      .leftJoin('user_organization_associations as member', 'member.id', 'item.assigned_organization_member_id')
      .where('item.id', 'in', ids)
      .select([
        'item.id as key',
        'item.starts_at',
        'item.ends_at',
        'item.notes',
        'item.status',
        'item.canceled_at',
        'item.patient_profile_id',
        'item.treatment_id',
        'item.assigned_organization_member_id',
        'item.assigned_chair_id',
        'chairs.name as chair_name',
        'chairs.hex_color as chair_color',
        'member.user_id as member_user_id',
        ...person('member.user_id'),
        'patient_profiles.first_name as patient_first_name',
        'patient_profiles.last_name as patient_last_name',
        namesakeNumberExpr.as('patient_number'),
        'patient_profiles.archived_at as patient_archived_at',
        'treatments.treatment_type_id',
        treatmentNotes.as('treatment_notes'),
        treatmentServiceNameExpr().as('treatment_type_name'),
      ])
      .execute(),
  // A task has a due moment or date but no end, so these go into the start columns while `ends_at`
  // and `end_date` stay null.
  task: (db, ids) =>
    db
      .selectFrom('todos as item')
      .leftJoin('user_organization_associations as member', 'member.id', 'item.assigned_organization_member_id')
      .where('item.id', 'in', ids)
      .select([
        keyed('task-', 'item.id'),
        'item.due_at as starts_at',
        'item.due_is_all_day as is_all_day',
        'item.due_date as start_date',
        'item.description as title',
        'item.notes',
        'item.completed_at',
        'item.assigned_organization_member_id',
        'member.user_id as member_user_id',
        ...person('member.user_id'),
      ])
      .execute(),
  // `is_all_day` is derived: 1 if there is a `start_date`, otherwise 0. The reason is returned as
  // `notes`, and a closure without a member has no names.
  blocked: (db, ids) =>
    db
      .selectFrom('member_blocked_times as item')
      .leftJoin('user_organization_associations as member', 'member.id', 'item.member_id')
      .where('item.id', 'in', ids)
      .select([
        keyed('blocked-', 'item.id'),
        'item.starts_at',
        'item.ends_at',
        'item.start_date',
        'item.end_date',
        sql<number>`item.start_date is not null`.as('is_all_day'),
        'item.reason as notes',
        'item.member_id as assigned_organization_member_id',
        'member.user_id as member_user_id',
        ...person('member.user_id'),
      ])
      .execute(),
  // The title is in a table of its own under the event's id, and is null if that row is missing.
  // The owner's user id is on the event itself, so no membership is joined and
  // `assigned_organization_member_id` stays null.
  event: (db, ids) =>
    db
      .selectFrom('external_calendar_events as item')
      .leftJoin('external_calendar_event_details as detail', 'detail.id', 'item.id')
      .leftJoin('user_external_calendars as calendar', 'calendar.id', 'item.user_external_calendar_id')
      .where('item.id', 'in', ids)
      .select([
        keyed('remote-', 'item.id'),
        'item.starts_at',
        'item.ends_at',
        'item.start_date',
        'item.end_date',
        'item.is_all_day',
        'detail.title',
        'item.user_external_calendar_id as calendar_id',
        'calendar.color as calendar_color',
        'item.user_id as member_user_id',
        ...person('item.user_id'),
      ])
      .execute(),
};

const keyOf = ({ kind, id }: FoundItem) =>
  ({ appointment: id, task: `task-${id}`, blocked: `blocked-${id}`, event: `remote-${id}` })[kind];

/** Reads the details of the found items, in the same order. */
export const readSearchRows = async (db: Db, found: readonly FoundItem[]): Promise<CalendarSearchRow[]> => {
  const rows = new Map<string, CalendarSearchRow>();
  const read = async (kind: CalendarItemKind) => {
    const ids = found.flatMap((item) => (item.kind === kind ? item.id : []));
    // A kind that wasn't found costs no query.
    if (ids.length === 0) return;
    for (const row of await readers[kind](db, ids)) rows.set(row.key, { ...NOTHING, item_type: kind, ...row });
  };
  // The kinds are read concurrently and may finish in any order, which doesn't matter since the
  // map is read only afterwards. If one read fails, the whole call rejects instead of returning
  // part of the rows.
  await Promise.all((Object.keys(readers) as CalendarItemKind[]).map(read));
  return found.flatMap((item) => {
    const row = rows.get(keyOf(item));
    // An item whose row is gone by the time of this read is skipped, so the result can be shorter
    // than `found`. Both flags come from the search, as no reader selects them.
    return row ? { ...row, is_of_named: item.is_of_named, is_similar: item.is_similar ?? 0 } : [];
  });
};
