import {
  type AuditLogRow,
  type AuditMetadataV2,
  type AuditValues,
  isAuditMetadataV2,
} from '@quorvelane/domain/auditEntries';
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
};

const metadataOf = ({ metadata }: AuditLogRow): AuditMetadataV2 | undefined =>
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

/** Rows that say nothing of their own when they come or go together with the row that this column names. */
const PART_OF: Readonly<Record<string, string>> = {
  patient_phone_numbers: 'patient_profile_id',
  patient_profile_label_associations: 'patient_profile_id',
  treatment_tooth_associations: 'treatment_id',
  treatment_label_associations: 'treatment_id',
};
const WHOLES: ReadonlySet<string> = new Set(['patient_profiles', 'treatments']);

/** What other rows of the same list already tell. */
const gatherTold = (rows: readonly AuditLogRow[]) => {
  const documentFiles = new Set<string>();
  const patientsWithPhoneChanges = new Set<string>();
  const comeOrGone = new Set<string>();
  for (const row of rows) {
    const snapshot = snapshotOf(row);
    const put = (told: Set<string>, value: unknown, prefix = '') => {
      if (typeof value === 'string') told.add(prefix + value);
    };
    if (row.table_name === 'patient_documents') put(documentFiles, snapshot?.file_id);
    if (row.table_name === 'patient_phone_numbers') put(patientsWithPhoneChanges, snapshot?.patient_profile_id);
    if (WHOLES.has(row.table_name) && row.operation !== 'UPDATE') put(comeOrGone, snapshot?.id, row.operation);
  }
  return { documentFiles, patientsWithPhoneChanges, comeOrGone };
};

const isTold = (row: AuditLogRow, told: ReturnType<typeof gatherTold>): boolean => {
  const metadata = metadataOf(row);
  const snapshot = snapshotOf(row);
  const whole = PART_OF[row.table_name];
  if (whole) return told.comeOrGone.has(`${row.operation}${snapshot?.[whole]}`);
  switch (row.table_name) {
    case 'patient_profiles':
      return (
        row.operation === 'UPDATE' &&
        metadata !== undefined &&
        !hasVisibleDiff(metadata) &&
        told.patientsWithPhoneChanges.has(`${snapshot?.id}`)
      );
    case 'files':
      return told.documentFiles.has(`${snapshot?.id}`);
    case 'patient_appointment_status_events':
      // The appointment itself tells its new status. Only the reason is news.
      return metadata !== undefined && isEmptyValue(snapshot?.reason);
    default:
      return false;
  }
};

export const visibleAuditRows = (rows: AuditLogRow[]): AuditLogRow[] => {
  const told = gatherTold(rows);
  const visible = rows.filter((row) => !isTold(row, told));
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
    const name = `${related?.patient?.firstName ?? ''} ${related?.patient?.lastName ?? ''}`.trim();
    if (name) patient ??= { id: related?.patient?.id ?? textOf(snapshot?.patient_profile_id), name };
    const payee = textOf(snapshot?.payee_organization_association_id);
    payeeName ??= (payee && related?.memberNames?.[payee]) || null;
  }
  return { patient, payeeName };
};
