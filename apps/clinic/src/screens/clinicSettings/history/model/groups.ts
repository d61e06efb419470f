import type { AuditLogRow, AuditMetadataV2, AuditValues } from '@quorvelane/domain/auditEntries';
import { getFullName } from '#/utils/getFullName';
import { isAuditMetadataV2 } from '../labels/auditRows';
import { hasVisibleDiff, isEmptyValue } from './changes';

/** A payment that was taken or deleted at once, to be told under one headline. */
export type AuditGroupPayment = { id: string; kind: string | null; operation: 'INSERT' | 'DELETE' };

/** What one person did at one time. All fields but `rows` and `payment` also tell of rows that are hidden. */
export type AuditRowGroup = {
  key: string;
  localClientTransactionId: string | null;
  batchId: string;
  lastActivityAt: string;
  performedByUserName: string | null;
  actorGender: string | null;
  tableNames: string[];
  /** In the order in which they were written. */
  rows: AuditLogRow[];
  payment?: AuditGroupPayment;
  /** How many more entries a large import has than the server sends. */
  passedOver?: number;
};

/** What is known of a change; undefined for entries of an older kind. */
export const metadataOf = ({ metadata }: AuditLogRow): AuditMetadataV2 | undefined =>
  isAuditMetadataV2(metadata) ? metadata : undefined;

export const snapshotOf = (row: AuditLogRow): AuditValues | undefined => metadataOf(row)?.snapshot ?? undefined;

const textOf = (value: unknown): string | null => (typeof value === 'string' && value ? value : null);

export const auditGroupKey = (row: AuditLogRow): string =>
  `${row.user_organization_association_id ?? ''}::${row.local_client_transaction_id ?? ''}::${row.batch_id}`;

const { compare: compareTexts } = new Intl.Collator();

/** Changes that the device didn't number were made by the server, after those that it got. */
const changeNumber = ({ client_change_id }: AuditLogRow): number =>
  client_change_id === null || client_change_id === undefined ? Number.POSITIVE_INFINITY : Number(client_change_id);

export const compareWriteOrder = (one: AuditLogRow, other: AuditLogRow): number => {
  // Nearly always they share the instant, which then needn't be read.
  const apart = one.created_at === other.created_at ? 0 : Date.parse(one.created_at) - Date.parse(other.created_at);
  if (apart) return apart;
  const [number, otherNumber] = [changeNumber(one), changeNumber(other)];
  if (number < otherNumber) return -1;
  if (number > otherNumber) return 1;
  return compareTexts(one.id, other.id);
};

const toGroup = (key: string, unordered: AuditLogRow[]): AuditRowGroup => {
  const rows = unordered.length > 1 ? unordered.sort(compareWriteOrder) : unordered;
  const [first, last] = [rows[0] as AuditLogRow, rows.at(-1) as AuditLogRow];
  return {
    key,
    localClientTransactionId: first.local_client_transaction_id,
    batchId: first.batch_id,
    lastActivityAt: last.created_at,
    performedByUserName: first.performed_by_user_name,
    actorGender: metadataOf(first)?.actor?.gender ?? null,
    tableNames: [...new Set(rows.map(({ table_name }) => table_name))],
    rows,
  };
};

/** Joins what was done at once. The groups come in the order in which the server's rows first name them. */
export const groupAuditRows = (rows: readonly AuditLogRow[]): AuditRowGroup[] => {
  const seen = new Set<string>();
  const byKey = new Map<string, AuditLogRow[]>();
  for (const row of rows) {
    // While the history grows, its pages overlap.
    if (seen.has(row.id)) continue;
    seen.add(row.id);
    const key = auditGroupKey(row);
    const group = byKey.get(key);
    if (group) group.push(row);
    else byKey.set(key, [row]);
  }
  return Array.from(byKey, ([key, group]) => toGroup(key, group));
};

type Part = {
  /** The table whose row tells this one too. */
  of: string;
  /** The column that names that row. */
  by: string;
  /** Also when that row is only edited. */
  always?: true;
};

/** Rows that say nothing of their own where they come or go together with another one. */
const PARTS: Readonly<Record<string, Part>> = {
  patient_phone_numbers: { of: 'patient_profiles', by: 'patient_profile_id' },
  patient_profile_label_associations: { of: 'patient_profiles', by: 'patient_profile_id' },
  treatment_tooth_associations: { of: 'treatments', by: 'treatment_id' },
  treatment_label_associations: { of: 'treatments', by: 'treatment_id' },
  todo_reminders: { of: 'todos', by: 'todo_id' },
  form_template_versions: { of: 'form_templates', by: 'form_template_id' },
  files: { of: 'patient_documents', by: 'id', always: true },
  treatment_types: { of: 'treatment_type_organization_customizations', by: 'id', always: true },
  treatment_types_translations: {
    of: 'treatment_type_organization_customizations',
    by: 'treatment_type_id',
    always: true,
  },
  treatment_other_currency_amounts: { of: 'treatments', by: 'treatment_id', always: true },
  transaction_other_currency_amounts: { of: 'transactions', by: 'transaction_id', always: true },
  lab_work_item_other_currency_amounts: { of: 'lab_work_items', by: 'lab_work_item_id', always: true },
  lab_service_other_currency_amounts: { of: 'lab_services', by: 'lab_service_id', always: true },
};

/** A label that is deleted goes from all that had it, which may be hundreds. */
const LABELS: Readonly<Record<string, Part>> = {
  patient_profile_label_associations: { of: 'patient_profile_labels', by: 'patient_profile_label_id' },
  treatment_label_associations: { of: 'treatment_labels', by: 'treatment_label_id' },
};

/** Parts name these rows not by their `id`, but by what this column holds. */
const KNOWN_BY: Readonly<Record<string, string>> = {
  patient_documents: 'file_id',
  patient_phone_numbers: 'patient_profile_id',
  treatment_type_organization_customizations: 'treatment_type_id',
};

/** Looks up whether a list has a row of a table that is known by this value, and whether this was done to it. */
const findIn = (rows: readonly AuditLogRow[]) => {
  // Most writes have nothing that needs it, and the whole history is grouped again with each page.
  let found: Set<string> | undefined;
  const gather = () => {
    found = new Set();
    for (const row of rows) {
      const known = `${row.table_name} ${snapshotOf(row)?.[KNOWN_BY[row.table_name] ?? 'id']}`;
      found.add(known).add(`${known} ${row.operation}`);
    }
    return found;
  };
  return (table: string, known: unknown, operation?: string): boolean =>
    typeof known === 'string' &&
    (found ?? gather()).has(operation ? `${table} ${known} ${operation}` : `${table} ${known}`);
};

/** Whether a row only repeats what others of its list tell. */
const isRepeated = (row: AuditLogRow, hasRow: ReturnType<typeof findIn>): boolean => {
  const metadata = metadataOf(row);
  if (!metadata) return false;
  const { snapshot } = metadata;
  const label = row.operation === 'DELETE' && LABELS[row.table_name];
  if (label && hasRow(label.of, snapshot?.[label.by], 'DELETE')) return true;
  const part = PARTS[row.table_name];
  if (part?.always) return hasRow(part.of, snapshot?.[part.by]);
  // A part that is edited is news, also where the whole was edited with it.
  if (part) return row.operation !== 'UPDATE' && hasRow(part.of, snapshot?.[part.by], row.operation);
  // The appointment itself tells its new status. Only the reason is news.
  if (row.table_name === 'patient_appointment_status_events') return isEmptyValue(snapshot?.reason);
  // Who edits a phone number touches its patient.
  return (
    row.table_name === 'patient_profiles' &&
    row.operation === 'UPDATE' &&
    !hasVisibleDiff(metadata) &&
    hasRow('patient_phone_numbers', snapshot?.id)
  );
};

export const visibleAuditRows = (rows: AuditLogRow[]): AuditLogRow[] => {
  const hasRow = findIn(rows);
  const visible = rows.filter((row) => !isRepeated(row, hasRow));
  return visible.length === rows.length ? rows : visible;
};

export const isPaymentShare = (row: AuditLogRow, payment: AuditGroupPayment | null | undefined): boolean =>
  Boolean(payment) && row.table_name === 'transactions' && snapshotOf(row)?.payment_group_id === payment?.id;

export const paymentOfGroup = (rows: readonly AuditLogRow[]): AuditGroupPayment | null => {
  const [row, another] = rows.filter(({ table_name }) => table_name === 'payment_groups');
  if (!row || another || (row.operation !== 'INSERT' && row.operation !== 'DELETE')) return null;
  const { id, kind } = snapshotOf(row) ?? {};
  if (typeof id !== 'string') return null;
  const payment = { id, kind: typeof kind === 'string' ? kind : null, operation: row.operation };
  return rows.some((share) => isPaymentShare(share, payment)) ? payment : null;
};

/** Leaves out what says nothing. Groups that need no change stay the same objects, so that nothing draws them again. */
export const visibleAuditGroups = (groups: readonly AuditRowGroup[]): AuditRowGroup[] =>
  groups.flatMap((group) => {
    const payment = paymentOfGroup(group.rows);
    const told = visibleAuditRows(group.rows);
    const rows = payment ? told.filter(({ table_name }) => table_name !== 'payment_groups') : told;
    if (rows.length === 0) return [];
    if (payment) return [{ ...group, rows, payment }];
    return [rows === group.rows ? group : { ...group, rows }];
  });

/** Whose payment it is, and which member it went to, as far as its parts name them. */
export const paymentParties = (rows: readonly AuditLogRow[], payment: AuditGroupPayment | null | undefined) => {
  let patient: { id: string | null; name: string } | null = null;
  let payeeName: string | null = null;
  for (const row of rows) {
    const metadata = metadataOf(row);
    if (!metadata || !isPaymentShare(row, payment)) continue;
    const { snapshot, related } = metadata;
    const name = getFullName({ first_name: related?.patient?.firstName, last_name: related?.patient?.lastName });
    if (name) patient ??= { id: related?.patient?.id ?? textOf(snapshot?.patient_profile_id), name };
    const payee = textOf(snapshot?.payee_organization_association_id);
    payeeName ??= (payee && related?.memberNames?.[payee]) || null;
  }
  return { patient, payeeName };
};
