import type { AuditLogRow, AuditMetadataV2, AuditValues } from '@quorvelane/domain/auditEntries';
import { getFullName } from '#/utils/getFullName';
import { isAuditMetadataV2 } from '../labels/auditRows';
import { hasVisibleDiff, isEmptyValue } from './changes';
import { inHandedOverMoney } from './handedOverMoney';

/** A payment that was recorded or deleted in one write, and gets one headline. */
export type AuditGroupPayment = { id: string; kind: string | null; operation: 'INSERT' | 'DELETE' };

/** The changes of one write by one member. All fields but `rows` and `payment` also cover hidden rows. */
export type AuditRowGroup = {
  key: string;
  localClientTransactionId: string | null;
  batchId: string;
  lastActivityAt: string;
  performedByUserName: string | null;
  actorGender: string | null;
  tableNames: string[];
  /** In write order. */
  rows: AuditLogRow[];
  payment?: AuditGroupPayment;
  /** How many entries of a large import the server left out. */
  passedOver?: number;
};

/** The metadata of a change; undefined for entries of the older format. */
export const metadataOf = ({ metadata }: AuditLogRow): AuditMetadataV2 | undefined =>
  isAuditMetadataV2(metadata) ? metadata : undefined;

export const snapshotOf = (row: AuditLogRow): AuditValues | undefined => metadataOf(row)?.snapshot ?? undefined;

/** Whether somebody joined the clinic with this change, by an invitation. */
export const isJoining = (row: AuditLogRow): boolean =>
  row.table_name === 'user_organization_associations' &&
  row.operation === 'INSERT' &&
  Boolean(snapshotOf(row)?.joined_using_invite_id);

const textOf = (value: unknown): string | null => (typeof value === 'string' && value ? value : null);

export const auditGroupKey = (row: AuditLogRow): string =>
  `${row.user_organization_association_id ?? ''}::${row.local_client_transaction_id ?? ''}::${row.batch_id}`;

const { compare: compareTexts } = new Intl.Collator();

/** Changes without a number come last: the server made them after it had received the device's. */
const changeNumber = ({ client_change_id }: AuditLogRow): number =>
  client_change_id === null || client_change_id === undefined ? Number.POSITIVE_INFINITY : Number(client_change_id);

export const compareWriteOrder = (one: AuditLogRow, other: AuditLogRow): number => {
  // Nearly always the timestamps are equal texts, which needn't be parsed.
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

/** Groups rows by write. The groups keep the order in which their first rows came from the server. */
export const groupAuditRows = (rows: readonly AuditLogRow[]): AuditRowGroup[] => {
  const seen = new Set<string>();
  const byKey = new Map<string, AuditLogRow[]>();
  for (const row of rows) {
    // Pages overlap if the history has grown between requests.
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
  /** The table of the row to which the part belongs. */
  of: string;
  /** The part's foreign key to that row. */
  by: string;
  /** Hides the part next to any change of that row, not only if both were added or both deleted. */
  always?: true;
};

/** Rows that are hidden where they were added or deleted together with the row to which they belong. */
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

/** Deleting a label also deletes its associations, maybe hundreds: they are hidden next to it. */
const LABELS: Readonly<Record<string, Part>> = {
  patient_profile_label_associations: { of: 'patient_profile_labels', by: 'patient_profile_label_id' },
  treatment_label_associations: { of: 'treatment_labels', by: 'treatment_label_id' },
};

/** The columns by which rows are found for their parts, in tables where that isn't `id`. */
const KNOWN_BY: Readonly<Record<string, string>> = {
  patient_documents: 'file_id',
  patient_phone_numbers: 'patient_profile_id',
  treatment_type_organization_customizations: 'treatment_type_id',
  user_organization_associations: 'joined_using_invite_id',
};

/** Returns a function that says whether `rows` has a certain row, and whether with this operation if one is given. */
const findIn = (rows: readonly AuditLogRow[]) => {
  // Built on demand: most writes never need it, and each new page groups the whole history again.
  let index: Set<string> | undefined;
  const buildIndex = () => {
    index = new Set();
    for (const row of rows) {
      const known = `${row.table_name} ${snapshotOf(row)?.[KNOWN_BY[row.table_name] ?? 'id']}`;
      index.add(known).add(`${known} ${row.operation}`);
    }
    return index;
  };
  return (table: string, known: unknown, operation?: string): boolean =>
    typeof known === 'string' &&
    (index ?? buildIndex()).has(operation ? `${table} ${known} ${operation}` : `${table} ${known}`);
};

/** Whether a row only repeats what other rows of its write say. */
const isRepeated = (row: AuditLogRow, hasRow: ReturnType<typeof findIn>): boolean => {
  const metadata = metadataOf(row);
  if (!metadata) return false;
  const { snapshot } = metadata;
  const label = row.operation === 'DELETE' && LABELS[row.table_name];
  if (label && hasRow(label.of, snapshot?.[label.by], 'DELETE')) return true;
  const part = PARTS[row.table_name];
  if (part?.always) return hasRow(part.of, snapshot?.[part.by]);
  // An edited part is shown, even if the row to which it belongs was edited with it.
  if (part) return row.operation !== 'UPDATE' && hasRow(part.of, snapshot?.[part.by], row.operation);
  // The appointment's own row already shows its new status: the event adds only a reason.
  if (row.table_name === 'patient_appointment_status_events') return isEmptyValue(snapshot?.reason);
  // Who joins the clinic accepts an invitation with that.
  if (row.table_name === 'user_organization_invites') {
    return hasRow('user_organization_associations', snapshot?.id, 'INSERT');
  }
  // Editing a phone number also saves its patient, without a visible change.
  return (
    row.table_name === 'patient_profiles' &&
    row.operation === 'UPDATE' &&
    !hasVisibleDiff(metadata) &&
    hasRow('patient_phone_numbers', snapshot?.id)
  );
};

/**
 * Returns a function that recognises the second version that a write adds to a form. Who saves questions that a
 * colleague has changed meanwhile adds two: their own, and one with the changes of both.
 */
const findMergedVersions = () => {
  const forms = new Set<string>();
  return (row: AuditLogRow): boolean => {
    const form = row.table_name === 'form_template_versions' && textOf(snapshotOf(row)?.form_template_id);
    if (!form) return false;
    const isSecond = forms.has(form);
    forms.add(form);
    return isSecond;
  };
};

export const visibleAuditRows = (rows: AuditLogRow[]): AuditLogRow[] => {
  const hasRow = findIn(rows);
  const isMergedVersion = findMergedVersions();
  const visible = rows.filter((row) => !isRepeated(row, hasRow) && !isMergedVersion(row));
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

/** Removes hidden rows and empty groups. Unchanged groups stay the same objects, so that they aren't rendered again. */
export const visibleAuditGroups = (groups: readonly AuditRowGroup[]): AuditRowGroup[] =>
  groups.flatMap((group) => {
    const payment = paymentOfGroup(group.rows);
    const visible = inHandedOverMoney(visibleAuditRows(group.rows), group.rows);
    const rows = payment ? visible.filter(({ table_name }) => table_name !== 'payment_groups') : visible;
    if (rows.length === 0) return [];
    if (payment) return [{ ...group, rows, payment }];
    return [rows === group.rows ? group : { ...group, rows }];
  });

/** The patient and the paid member of a payment, as far as its transactions name them. */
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
