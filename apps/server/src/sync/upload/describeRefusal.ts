import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import { isTableName, type StoredRow } from '@quorvelane/domain/tables';
import type { RefusedChange, UploadChange } from '@quorvelane/domain/upload';
import type { Rows } from '../../store/rows.ts';
import type { Refusal } from './Refusal.ts';

const WHAT = {
  insert: 'لم تُقبل إضافة إلى',
  update: 'لم يُقبل تعديل في',
  delete: 'لم يُقبل حذف من',
} as const;

const MAX_TITLE_LENGTH = 60;

/** What a person calls the row: its own name or its patient's. */
const titleOf = (rows: Rows, { table_name: table, id, value }: UploadChange): string => {
  const stored = isTableName(table) ? rows.read(table, id) : undefined;
  const row: Record<string, unknown> = { ...stored, ...value };
  const patient = row.patient_profile_id && rows.read('patient_profiles', String(row.patient_profile_id));
  const person = (patient || row) as Partial<StoredRow<'patient_profiles'>>;
  const name =
    [person.first_name, person.last_name].filter(Boolean).join(' ') ||
    row.name ||
    row.label ||
    row.description ||
    row.value ||
    '';
  return String(name).slice(0, MAX_TITLE_LENGTH);
};

/** The refusal as the device keeps it and shows it. */
export const describeRefusal = (rows: Rows, change: UploadChange, { code, reason }: Refusal): RefusedChange => {
  const title = titleOf(rows, change);
  const what = WHAT[change.operation] ?? WHAT.update;
  return {
    client_change_id: change.client_change_id,
    table_name: change.table_name,
    row_id: change.id,
    code,
    message: `${what} «${getTableNameLabel(change.table_name)}»${title && ` (${title})`}: ${reason}`,
  };
};
