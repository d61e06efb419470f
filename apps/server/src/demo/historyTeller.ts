/*
 * Turns rows that already exist into entries of the history, as if people had written them one
 * piece of work at a time. tellMoments takes what happened at one instant, finds the clinic,
 * author and story of each row, and passes each resulting batch to tell. tell records the changes
 * under one actor, or first applies real writes if the story has them. Authors are looked up once
 * per clinic and kept, and a counter shared by all calls numbers the transactions.
 */
import { randomUUID } from 'node:crypto';
import type { TableName } from '@quorvelane/domain/tables';
import { recordChanges } from '../audit/recordChange.ts';
import type { Services } from '../services.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { clinicOf, type ReadRow } from '../store/clinicOf.ts';
import { applyChanges } from '../sync/applyChange.ts';
import { type Authors, findAuthors } from './historyAuthors.ts';
import type { Moment } from './historyMoments.ts';
import type { Stories, Story, ToldChange } from './historyStories.ts';
import type { RememberedRows } from './rememberRows.ts';

/** In these columns a row names what it is a part of, and with which it was written. */
const WHOLES = [
  'payment_group_id',
  'patient_appointment_id',
  'treatment_id',
  'todo_id',
  'form_template_id',
  'wallet_id',
] as const;
/**
 * Rows that join the batch of the whole they name. The order of WHOLES decides when there are
 * several: a transaction with both a payment group and a treatment goes with the group.
 */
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
/** Each of these rows is a piece of work of its own. Of all others, those that somebody adds at one moment are one. */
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

/**
 * Gives rows of one piece of work the same key. A phone number gets the id of its patient, which
 * is also the key of the profile itself, and a document gets the id of its file. A row of a table
 * in none of the sets gets the table's name, so such rows of one author and instant form one
 * batch.
 */
const storyOf = (table: TableName, row: AnyRow): string => {
  const whole = PARTS.has(table) ? WHOLES.map((column) => row[column]).find(Boolean) : undefined;
  if (whole) return String(whole);
  if (OF_PATIENTS.has(table)) return String(row.patient_profile_id);
  if (table === 'patient_documents') return String(row.file_id);
  return ALONE.has(table) ? String(row.id) : table;
};

type Options = Pick<Stories, 'firstVersions'> & {
  /** Only from this instant on, the history also tells how rows changed. */
  recentSince: string;
  /**
   * Also tells recent status events as rows of their own, beside the change that they made to the
   * appointment.
   */
  isWhole?: boolean;
};

/** Writes the history of rows that are there, as if their people had just added them. */
export const makeTeller = (
  services: Services,
  rows: RememberedRows,
  { firstVersions, recentSince, isWhole }: Options,
) => {
  const known = new Map<string, Authors>();
  const authorsIn = (clinic: string) => {
    const authors = known.get(clinic) ?? findAuthors(rows, clinic);
    known.set(clinic, authors);
    return authors;
  };

  let writeCount = 0;
  const tell = (organizationId: string, { at, userId, changes = [], writes = [] }: Story) => {
    writeCount += 1;
    // One batchId for each story keeps its changes together as a single action.
    const actor = { userId, batchId: randomUUID(), transactionId: String(writeCount), at };
    if (writes.length > 0) {
      applyChanges(services, actor, writes);
      // The writes changed the store, so rows remembered from before may no longer be true.
      rows.forget();
    }
    const told = changes.map((change, index) => ({ organizationId, ...change, clientChangeId: index + 1 }));
    if (told.length > 0) recordChanges({ store: services.store, rows }, actor, told);
  };

  // Tells a status event as a change of its appointment. The rest of the appointment is taken as
  // it is now, and canceled_at is set just on a side whose status is cancelled. Without the
  // appointment there is nothing to tell.
  const tellStatus = (event: AnyRow): ToldChange[] => {
    const appointment = rows.read('patient_appointments', String(event.patient_appointment_id)) as AnyRow | undefined;
    const withStatus = (status: string | number | null | undefined): AnyRow => ({
      ...(appointment as AnyRow),
      status: status ?? null,
      canceled_at: status === 'cancelled' ? (event.created_at ?? null) : null,
    });
    const before = withStatus(event.from_status);
    return appointment ? [{ table: 'patient_appointments', before, after: withStatus(event.to_status) }] : [];
  };

  const changesOf = ({ table, isEnd }: Moment, row: AnyRow, at: string): ToldChange[] => {
    if (isEnd) return [{ table, before: { ...row, ends_at: null }, after: row }];
    // A row is added with the values it had before the made-up stories changed them.
    const first = { ...row, ...firstVersions.get(row.id) };
    const added = (values: Omit<AnyRow, 'id'> = {}) => ({ table, after: { ...first, ...values } as AnyRow });
    const endsAt = String(row.ends_at ?? '');
    // The end of such a treatment is told later as a moment of its own, so here it is still open.
    // An end before recentSince gets no such moment and stays in the added row.
    if (table === 'treatments' && endsAt > at && endsAt >= recentSince) return [added({ ends_at: null })];
    // Whatever its status is now, an appointment starts as scheduled; its status events tell the
    // rest.
    if (table === 'patient_appointments') return [added({ status: 'scheduled', canceled_at: null })];
    if (table !== 'patient_appointment_status_events' || at < recentSince) return [added()];
    // Beside the appointment itself, a change of its status says nothing of its own.
    return isWhole ? [...tellStatus(row), added()] : tellStatus(row);
  };

  const tellMoments = (at: string, moments: readonly Moment[]) => {
    // Counts the new profiles of the whole instant. From six on, they count as an import by the
    // owner.
    const isImport = moments.filter(({ table }) => table === 'patient_profiles').length >= IMPORTED;
    const batches = new Map<string, { organizationId: string; userId: string; changes: ToldChange[] }>();
    for (const moment of moments) {
      const { table, id } = moment;
      const row = rows.read(table, id) as AnyRow | undefined;
      const organizationId = row && clinicOf(rows.read as ReadRow, table, row);
      if (!organizationId) continue;
      const { owner, authorOf } = authorsIn(organizationId);
      // The prefix covers profiles, their phone numbers, their labels and the links between them,
      // but not appointments or documents.
      const isImported = isImport && table.startsWith('patient_p');
      const story = isImported ? 'import' : storyOf(table, row);
      const userId = isImported ? owner : authorOf(table, row, story);
      // Two people, or two stories of one person, at the same instant stay separate batches.
      const key = `${organizationId}/${userId}/${story}`;
      const batch = batches.get(key) ?? { organizationId, userId, changes: [] };
      batches.set(key, batch);
      batch.changes.push(...changesOf(moment, row, at));
    }
    for (const { organizationId, ...batch } of batches.values()) tell(organizationId, { at, ...batch });
  };

  return { tell, tellMoments };
};
