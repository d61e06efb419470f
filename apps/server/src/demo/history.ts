import { randomUUID } from 'node:crypto';
import type { TableName } from '@quorvelane/domain/tables';
import { recordChanges } from '../audit/recordChange.ts';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { clinicOf, type ReadRow } from '../store/clinicOf.ts';
import { applyChanges } from '../sync/applyChange.ts';
import { makeCalendar } from './calendar.ts';
import { findAuthors } from './historyAuthors.ts';
import { type Moment, walkMoments } from './historyMoments.ts';
import { makeUpStories, type Story, type ToldChange } from './historyStories.ts';
import { importContacts } from './importContacts.ts';
import { rememberRows } from './rememberRows.ts';

const DAYS = 60;
const IMPORT_DAY = -26;

/** In these columns a row names what it is a part of, and with which it was written. */
const WHOLES = [
  'payment_group_id',
  'patient_appointment_id',
  'treatment_id',
  'todo_id',
  'form_template_id',
  'wallet_id',
] as const;
const PARTS: ReadonlySet<TableName> = new Set([
  'transactions',
  'patient_appointment_status_events',
  'treatment_tooth_associations',
  'treatment_label_associations',
  'todo_reminders',
  'form_template_versions',
  'wallet_bank_details',
]);
const OF_PATIENTS: ReadonlySet<TableName> = new Set(['patient_phone_numbers', 'patient_profile_label_associations']);
/** Rows of their own; of all others, those that somebody adds at one moment are one piece of work. */
const ALONE: ReadonlySet<TableName> = new Set([
  'patient_profiles',
  'patient_appointments',
  'patient_documents',
  'files',
  'payment_groups',
  'transactions',
  'treatments',
  'treatment_notes',
  'lab_work_items',
  'todos',
]);
/** More new patients than anybody types in at one moment. */
const IMPORTED = 6;

const storyOf = (table: TableName, row: AnyRow): string => {
  const whole = PARTS.has(table) ? WHOLES.map((column) => row[column]).find(Boolean) : undefined;
  if (whole) return String(whole);
  if (OF_PATIENTS.has(table)) return String(row.patient_profile_id);
  if (table === 'patient_documents') return String(row.file_id);
  return ALONE.has(table) ? String(row.id) : table;
};

type Options = {
  /** Tell of the last days only, or of all that there is. */
  isWhole?: boolean;
  /** Whether forty patients may come to those that there are. */
  hasImport: boolean;
  now: Date;
};

/**
 * Gives the demonstration clinics a history, once for each database: who added their rows, and what else was done on
 * the last days. It ends where the recorded history begins.
 */
export const tellHistory = (services: Services, clinicId: string, { isWhole, hasImport, now }: Options): void => {
  const { store } = services;
  const { sqlite } = store;
  const rows = rememberRows(services.rows);
  const firstOf = (sql: string) => sqlite.prepare<[], string | null>(sql).pluck().get() ?? undefined;

  store.transaction(() => {
    if (!store.replace('demo_history', 'told')) return;
    const known = firstOf('select min(created_at) from audit_log');
    const newest = firstOf('select max(created_at) from patient_appointment_status_events');
    const end = [now.toISOString(), known, newest].reduce<string>((a, b) => (b && b < a ? b : a), now.toISOString());
    const calendar = makeCalendar(new Date(end));
    if (hasImport) importContacts(services, clinicId, calendar, IMPORT_DAY);

    // Pages of the history go by the order in which it was written: what is there already gets new numbers at the end.
    sqlite.exec('create temp table demo_recorded as select * from audit_log; delete from audit_log');

    const authorsOf = new Map<string, ReturnType<typeof findAuthors>>();
    const authorsIn = (clinic: string) => {
      const authors = authorsOf.get(clinic) ?? findAuthors(rows, clinic);
      authorsOf.set(clinic, authors);
      return authors;
    };
    const { stories, firstVersions } = makeUpStories({ rows, clinicId, calendar, authors: authorsIn(clinicId) });

    let writeCount = 0;
    const record = (organizationId: string, { at, userId, changes = [], writes = [] }: Story) => {
      writeCount += 1;
      const actor = { userId, batchId: randomUUID(), transactionId: String(writeCount), at };
      if (writes.length > 0) {
        applyChanges(services, actor, writes);
        rows.forget();
      }
      const told = changes.map((change, index) => ({ organizationId, ...change, clientChangeId: index + 1 }));
      if (told.length > 0) recordChanges({ store, rows }, actor, told);
    };

    const recentSince = calendar.at(-DAYS, 0);
    const changesOf = ({ table, isEnd }: Moment, row: AnyRow, at: string): ToldChange[] => {
      if (isEnd) return [{ table, before: { ...row, ends_at: null }, after: row }];
      const first = { ...row, ...firstVersions.get(String(row.id)) };
      if (table === 'treatments' && String(row.ends_at) > at && String(row.ends_at) >= recentSince)
        return [{ table, after: { ...first, ends_at: null } }];
      if (table === 'patient_appointments') {
        return [{ table, after: { ...first, status: 'scheduled', canceled_at: null } }];
      }
      if (table !== 'patient_appointment_status_events' || at < recentSince) return [{ table, after: first }];
      const appointment = rows.read('patient_appointments', String(row.patient_appointment_id)) as AnyRow | undefined;
      const statusOf = (status: unknown) => ({
        ...appointment,
        status,
        canceled_at: status === 'cancelled' ? at : null,
      });
      const changed: ToldChange = {
        table: 'patient_appointments',
        before: statusOf(row.from_status) as AnyRow,
        after: statusOf(row.to_status) as AnyRow,
      };
      // Beside the appointment itself, a change of its status says nothing of its own.
      return appointment && !isWhole ? [changed] : [changed, { table, after: first }];
    };

    const tellUntil = (at: string) => {
      while (stories[0] && stories[0].at <= at) record(clinicId, stories.shift() as Story);
    };

    const tellMoments = (at: string, moments: Moment[]) => {
      tellUntil(at);
      const isImport = moments.filter(({ table }) => table === 'patient_profiles').length >= IMPORTED;
      const batches = new Map<string, { organizationId: string; userId: string; changes: ToldChange[] }>();
      for (const moment of moments) {
        const { table, id } = moment;
        const row = rows.read(table, id) as AnyRow | undefined;
        const organizationId = row && clinicOf(rows.read as ReadRow, table, row);
        if (!organizationId) continue;
        const { owner, authorOf } = authorsIn(organizationId);
        const isImported = isImport && table.startsWith('patient_p');
        const story = isImported ? 'import' : storyOf(table, row);
        const userId = isImported ? owner : authorOf(table, row, story);
        const key = `${organizationId}/${userId}/${story}`;
        const batch = batches.get(key) ?? { organizationId, userId, changes: [] };
        batches.set(key, batch);
        batch.changes.push(...changesOf(moment, row, at));
      }
      for (const { organizationId, ...batch } of batches.values()) record(organizationId, { at, ...batch });
    };

    const from = isWhole ? '' : recentSince;
    walkMoments(store, { from, to: end, endsFrom: recentSince, teamBy: calendar.at(-DAYS, 9 * 60 + 30) }, tellMoments);
    tellUntil(end);
    const last = sqlite.prepare<[], number>('select coalesce(max(id), 0) from audit_log').pluck().get() ?? 0;
    sqlite.prepare('update demo_recorded set id = id + @last, first_id = first_id + @last').run({ last });
    sqlite.exec('insert into audit_log select * from demo_recorded order by id; drop table demo_recorded');
  });
};
