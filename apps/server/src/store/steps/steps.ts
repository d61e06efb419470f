import type { Database } from 'better-sqlite3';
import { makeFirstTables } from './makeFirstTables.ts';

export type Step = (sqlite: Database) => void;

/** Also enters the visits that are closed already: those that were booked before their closure was. */
const makeClosedVisits: Step = (sqlite) =>
  sqlite.exec(`
    create table closed_visits (
      patient_appointment_id text not null,
      starts_at text not null,
      closed_by text not null,
      primary key (patient_appointment_id, starts_at, closed_by)
    ) strict, without rowid;
    create index closed_visits_age on closed_visits (starts_at);
    insert into closed_visits
      select visit.id, visit.starts_at, closure.id
      from member_blocked_times closure
      join patient_appointments visit on visit.starts_at >= closure.starts_at and visit.starts_at < closure.ends_at
      join patient_profiles patient
        on patient.id = visit.patient_profile_id and patient.organization_id = closure.organization_id
      where closure.ends_at > strftime('%Y-%m-%dT%H:%M:%fZ') and closure.created_at > visit.created_at
        and coalesce(visit.status, 'scheduled') = 'scheduled'
        and (closure.member_id is null or closure.member_id = visit.assigned_organization_member_id);
  `);

const makeSentFiles: Step = (sqlite) =>
  sqlite.exec(`
    create table sent_files (
      key text primary key, user_id text not null references accounts (id) on delete cascade,
      size_bytes integer not null, begun_at text not null
    ) strict, without rowid;
    create index sent_files_by_user on sent_files (user_id, size_bytes);
  `);

const makeUnlinkedIdentities: Step = (sqlite) =>
  sqlite.exec(`
    create table unlinked_identities (
      account_id text not null references accounts (id) on delete cascade,
      provider text not null, subject text not null,
      primary key (account_id, provider, subject)
    ) strict, without rowid;
  `);

const makeDailyMessages: Step = (sqlite) =>
  sqlite.exec(`
    create table daily_messages (
      recipient text not null, sender text not null, is_young integer not null, messages integer not null,
      until text not null,
      primary key (recipient, sender)
    ) strict, without rowid;
    create index daily_messages_age on daily_messages (until);
  `);

const makeWaitingMessages: Step = (sqlite) =>
  sqlite.exec(`
    create table waiting_messages (
      id text primary key, message text not null, written_at integer not null, next_try_at integer not null
    ) strict, without rowid;
    create index waiting_messages_by_time on waiting_messages (next_try_at);
  `);

const addCopiedAtToStarts: Step = (sqlite) => sqlite.exec('alter table server_starts add column copied_at text');

const makeReturnedFiles: Step = (sqlite) =>
  sqlite.exec('create table returned_files (id text primary key) strict, without rowid');

const makeDeletedRows: Step = (sqlite) =>
  sqlite.exec(`
    create table deleted_rows (
      table_name text not null, row_id text not null, user_id text not null, deleted_at text not null,
      primary key (table_name, row_id, user_id)
    ) strict, without rowid;
  `);

const makeChangedColumns: Step = (sqlite) =>
  sqlite.exec(`
    create table changed_columns (
      table_name text not null, row_id text not null, changes text not null, noted_at text not null,
      primary key (table_name, row_id)
    ) strict, without rowid;
  `);

const addMetStartToSessions: Step = (sqlite) => sqlite.exec('alter table sessions add column met_start integer');

const addAskedAtToReturnedFiles: Step = (sqlite) => sqlite.exec('alter table returned_files add column asked_at text');

/** In seconds: when a start or end was noted, and of a start also until when the database knew of an earlier run. */
const addTimesToStarts: Step = (sqlite) =>
  sqlite.exec(`
    alter table server_starts add column noted_at integer;
    alter table server_starts add column known_until integer;
  `);

const makeEndedSessions: Step = (sqlite) =>
  sqlite.exec(`
    create table ended_sessions (
      account_id text primary key references accounts (id) on delete cascade, began_until integer not null
    ) strict, without rowid;
  `);

const makeWaitingDeletions: Step = (sqlite) =>
  sqlite.exec(`
    create table waiting_deletions (
      user_id text not null, client_db_id text not null, save text not null, gap integer not null,
      noted_at text not null, primary key (user_id, client_db_id, save)
    ) strict, without rowid;
  `);

/**
 * Earlier hours are not known: those of now count for all the time before them, and so do the times of an absence that
 * was changed.
 */
const makeFormerClosings: Step = (sqlite) =>
  sqlite.exec(`
    create table former_closings (
      organization_id text not null, table_name text not null, closing text not null,
      since text not null, until text not null
    ) strict;
    create index former_closings_by_clinic on former_closings (organization_id, table_name, until);
    create index former_closings_age on former_closings (until);
    insert into former_closings
      select organization_id, 'organization_work_schedules',
        json_object('id', id, 'day_of_week', day_of_week, 'starts_at', starts_at, 'ends_at', ends_at), '', updated_at
      from organization_work_schedules where organization_id is not null and updated_at is not null;
    insert into former_closings
      select member.organization_id, 'member_work_schedules',
        json_object(
          'id', hours.id, 'organization_association_id', member.id,
          'day_of_week', day_of_week, 'starts_at', starts_at, 'ends_at', ends_at
        ), '', hours.updated_at
      from member_work_schedules hours join user_organization_associations member
        on member.id = hours.organization_association_id
      where member.organization_id is not null and hours.updated_at is not null;
    insert into former_closings
      select organization_id, 'member_blocked_times',
        json_object(
          'id', id, 'member_id', member_id, 'starts_at', starts_at, 'ends_at', ends_at,
          'start_date', start_date, 'end_date', end_date
        ), created_at, updated_at
      from member_blocked_times where organization_id is not null and created_at < updated_at;
  `);

/** Finds the entries of a write wherever they lie: others save while an import is taken in. */
const addWritesToHistory: Step = (sqlite) =>
  sqlite.exec(`
    create index audit_log_writes on audit_log (audience_id, coalesce(first_id, id));
    create index audit_log_batches on audit_log (batch_id) where first_id is null;
    drop index audit_log_audience;
  `);

/** Refused changes are forgotten after a while, but not before their device has asked for those that it no longer has. */
const keepLateRefusalsWhole: Step = (sqlite) =>
  sqlite.exec(`
    delete from late_refusals where not exists (
      select 1 from refused_uploads where queue = late_refusals.queue and client_change_id = late_refusals.client_change_id
    );
    alter table late_refusals add column refusal text not null default '{}';
    update late_refusals as late set refusal = (
      select json_object(
        'client_change_id', client_change_id, 'table_name', table_name, 'row_id', row_id, 'operation', operation,
        'value', value, 'code', code, 'message', message
      ) from refused_uploads where queue = late.queue and client_change_id = late.client_change_id
    );
  `);

const addAskedFromToCodes: Step = (sqlite) => sqlite.exec('alter table one_time_codes add column asked_from text');

/** Strangers can ask for hundreds of thousands of codes in the quarter of an hour that each is kept. */
const findCodesFast: Step = (sqlite) =>
  sqlite.exec(`
    create index one_time_codes_by_age on one_time_codes (sent_at);
    create index one_time_codes_by_link on one_time_codes (link_hash);
  `);

const makeTurnedAwayMessages: Step = (sqlite) =>
  sqlite.exec(`
    create table turned_away_messages (
      id text primary key, tried_at text not null, alone_since text
    ) strict, without rowid;
  `);

/** A visit that is given to another patient is news for both. */
const noteChangesByPatient: Step = (sqlite) =>
  sqlite.exec(`
    create table new_appointment_changes (
      patient_appointment_id text not null, patient_profile_id text not null, starts_at text not null,
      was_cancelled integer not null, changed_at text not null,
      primary key (patient_appointment_id, patient_profile_id)
    ) strict, without rowid;
    insert into new_appointment_changes
      select patient_appointment_id, patient_profile_id, starts_at, was_cancelled, changed_at from appointment_changes;
    drop table appointment_changes;
    alter table new_appointment_changes rename to appointment_changes;
    create index appointment_changes_age on appointment_changes (changed_at);
  `);

/** Files that wait are found by their standing alone: the device that has them may have a new session. */
const dropSendersOfFiles: Step = (sqlite) =>
  sqlite.exec('drop index if exists files_by_upload_initiated_by_session_id');

/**
 * All changes of the server's own tables, in their order. For a new table or column, add a step at the end:
 *
 *     const addCityToSessions: Step = (sqlite) => sqlite.exec('alter table sessions add column city text');
 *
 * A new data folder takes all steps, an older one those that it lacks. So a step that has landed stays as it is, and
 * depends on nothing that may change.
 *
 * The clinics' tables need no steps, since they follow their description (see clinicTables.ts). Their rows are not
 * changed here: devices would never hear of it. `completeEarlierMembers` and `completeEarlierShares` change some once
 * for each database.
 */
export const steps: readonly Step[] = [
  makeFirstTables,
  makeClosedVisits,
  makeSentFiles,
  makeUnlinkedIdentities,
  makeDailyMessages,
  makeWaitingMessages,
  addCopiedAtToStarts,
  makeReturnedFiles,
  makeDeletedRows,
  makeChangedColumns,
  addMetStartToSessions,
  addAskedAtToReturnedFiles,
  addTimesToStarts,
  makeEndedSessions,
  makeWaitingDeletions,
  makeFormerClosings,
  addWritesToHistory,
  keepLateRefusalsWhole,
  addAskedFromToCodes,
  findCodesFast,
  makeTurnedAwayMessages,
  noteChangesByPatient,
  dropSendersOfFiles,
];
