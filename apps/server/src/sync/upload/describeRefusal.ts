import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import { isSyncedTableName, type TableName } from '@quorvelane/domain/tables';
import type { UploadChange } from '@quorvelane/domain/upload';
import { makeReader } from '../../rights/makeReader.ts';
import type { Services } from '../../services.ts';
import type { Refusal } from './Refusal.ts';

const WHAT = {
  insert: 'لم تُقبل إضافة إلى',
  update: 'لم يُقبل تعديل في',
  delete: 'لم يُقبل حذف من',
} as const;

const MAX_TITLE_LENGTH = 60;

const titleOf = (row: Record<string, unknown>): string =>
  [row.first_name, row.last_name].filter(Boolean).join(' ') ||
  String(row.name || row.label || row.description || row.value || '');

/** What a person calls the row: its own name or its patient's, unless the server alone knows them. */
const nameOf = (services: Services, userId: string, { table_name: table, id, value = {} }: UploadChange): string => {
  const reader = makeReader(services, userId);
  const read = (from: TableName, rowId: string): Record<string, unknown> => {
    const isSeen = reader(from, rowId);
    return Object.fromEntries(Object.entries(services.rows.read(from, rowId) ?? {}).filter(([name]) => isSeen(name)));
  };
  const row = { ...(isSyncedTableName(table) && read(table, id)), ...value };
  const patient = read('patient_profiles', String(row.patient_profile_id));
  return (titleOf(patient) || titleOf(row)).slice(0, MAX_TITLE_LENGTH);
};

/** The sentence that tells a person what was refused, and why. */
export const describeRefusal = (services: Services, userId: string, { change, reason }: Refusal): string => {
  const name = nameOf(services, userId, change);
  return `${WHAT[change.operation]} «${getTableNameLabel(change.table_name)}»${name && ` (${name})`}: ${reason}`;
};
