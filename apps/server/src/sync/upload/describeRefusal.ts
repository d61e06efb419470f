import { clinicOf } from '@quorvelane/domain/clinicOf';
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import { isSyncedTableName } from '@quorvelane/domain/tables';
import type { UploadChange } from '@quorvelane/domain/upload';
import { rightsOf } from '../../rights/rightsOf.ts';
import type { AnyRow } from '../../store/anyRow.ts';
import type { Rows } from '../../store/rows.ts';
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
const nameOf = (rows: Rows, userId: string, { table_name: table, id, value = {} }: UploadChange): string => {
  const stored = isSyncedTableName(table) ? (rows.read(table, id) as AnyRow | undefined) : undefined;
  const mayKnow = (row: AnyRow | undefined, of: typeof table) => {
    const clinic = row && isSyncedTableName(of) && clinicOf(rows.read, of, row);
    return !!clinic && !!rightsOf(rows, userId, clinic)?.may('patients.view');
  };
  const row = mayKnow(stored, table) ? { ...stored, ...value } : value;
  const patient = rows.read('patient_profiles', String(row.patient_profile_id)) as AnyRow | undefined;
  return titleOf(patient && mayKnow(patient, 'patient_profiles') ? patient : row).slice(0, MAX_TITLE_LENGTH);
};

/** The sentence that tells a person what was refused, and why. */
export const describeRefusal = (rows: Rows, userId: string, { change, reason }: Refusal): string => {
  const name = nameOf(rows, userId, change);
  return `${WHAT[change.operation]} «${getTableNameLabel(change.table_name)}»${name && ` (${name})`}: ${reason}`;
};
