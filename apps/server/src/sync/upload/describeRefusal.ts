import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import { isSyncedTableName, type TableName } from '@quorvelane/domain/tables';
import { RefusalCode, type UploadChange } from '@quorvelane/domain/upload';
import type { Reader } from '../../rights/makeReader.ts';
import type { Rows } from '../../store/rows.ts';
import type { Refusal } from './Refusal.ts';

const WHAT = {
  insert: 'لم تُقبل إضافة إلى',
  update: 'لم يُقبل تعديل في',
  delete: 'لم يُقبل حذف من',
} as const;

const MAX_TITLE_LENGTH = 60;
/** As many rows of a kind at once are an import. */
const MANY = 100;

const titleOf = (row: Record<string, unknown>): string =>
  [row.first_name, row.last_name].filter(Boolean).join(' ') ||
  String(row.name || row.label || row.description || row.value || '');

/** What people call the row: its patient's name or its own, as far as the sender may read them. */
const nameOf = (rows: Rows, reader: Reader, { table_name: table, id, value = {} }: UploadChange): string => {
  const read = (from: TableName, rowId: string): Record<string, unknown> => {
    const isSeen = reader(from, rowId);
    return Object.fromEntries(Object.entries(rows.read(from, rowId) ?? {}).filter(([name]) => isSeen(name)));
  };
  const row = { ...(isSyncedTableName(table) && read(table, id)), ...value };
  const patient = read('patient_profiles', String(row.patient_profile_id));
  return (titleOf(patient) || titleOf(row)).slice(0, MAX_TITLE_LENGTH);
};

/** People know a document, not the file that holds its bytes. */
const toKnownRecord = (change: UploadChange, changes: readonly UploadChange[]): UploadChange => {
  const has = ({ table_name, value, previous }: UploadChange) =>
    table_name === 'patient_documents' && (value ?? previous)?.file_id === change.id;
  return (change.table_name === 'files' && changes.find(has)) || change;
};

/** What an import brought beside the row that did not pass. Ordinary records go without saying. */
const describeOthers = (changes: readonly UploadChange[]): string => {
  const counts = new Map<string, number>();
  for (const { table_name } of changes) counts.set(table_name, (counts.get(table_name) ?? 0) + 1);
  const many = [...counts].filter(([, count]) => count >= MANY);
  const described = many.map(([table, count]) => `${getTableNameLabel(table)} (${count.toLocaleString('ar-SY')})`);
  return many.length > 0 ? ` ولم يُحفظ شيء مما أُضيف في الوقت نفسه: ${described.join('، ')}.` : '';
};

/** The sentence that tells a person what was refused, and why. `changes`: all that was refused with it. */
export const describeRefusal = (
  rows: Rows,
  reader: Reader,
  { change: refused, code, reason }: Refusal,
  changes: readonly UploadChange[],
): string => {
  if (code === RefusalCode.Replaced) return reason;
  const change = toKnownRecord(refused, changes);
  const name = nameOf(rows, reader, change);
  const what = `«${getTableNameLabel(change.table_name)}»${name && ` (${name})`}`;
  return `${WHAT[change.operation]} ${what}: ${reason}${describeOthers(changes)}`;
};
