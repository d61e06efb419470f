import type { RelatedNames } from '@quorvelane/domain/auditEntries';
import { describe, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import type { AnyRow } from '../store/anyRow.ts';
import { perTable } from '../store/perTable.ts';
import type { Rows } from '../store/rows.ts';

export const userName = (rows: Rows, userId: string | null | undefined): string | null => {
  const profile = userId ? rows.find('user_profiles', { user_id: userId })[0] : undefined;
  return [profile?.first_name, profile?.last_name].filter(Boolean).join(' ') || null;
};

/** The service's name as the clinic sees it: its own, else the translated one, else the base name. */
const serviceName = (rows: Rows, typeId: string, organizationId: string): string | null => {
  const [own] = rows.find('treatment_type_organization_customizations', {
    treatment_type_id: typeId,
    organization_id: organizationId,
  });
  const [translation] = rows.find('treatment_types_translations', { treatment_type_id: typeId, locale: 'ar_SY' });
  return own?.name || translation?.name || rows.read('treatment_types', typeId)?.name || null;
};

/** Patient, treatment and service of a row, if need be by way of the row that it belongs to. */
const surroundings = (rows: Rows, table: TableName, row: AnyRow) => {
  const named = <T extends TableName>(target: T, column: string): StoredRow<T> | undefined =>
    typeof row[column] === 'string' ? rows.read(target, row[column]) : undefined;

  const parent =
    named('transactions', 'transaction_id') ??
    named('lab_work_items', 'lab_work_item_id') ??
    named('patient_appointments', 'patient_appointment_id');
  const treatment =
    table === 'treatments'
      ? (row as StoredRow<'treatments'>)
      : (named('treatments', 'treatment_id') ??
        (parent?.treatment_id ? rows.read('treatments', parent.treatment_id) : undefined));
  const patientId =
    (parent && 'patient_profile_id' in parent && parent.patient_profile_id) || treatment?.patient_profile_id;
  const patient =
    table === 'patient_profiles'
      ? (row as StoredRow<'patient_profiles'>)
      : (named('patient_profiles', 'patient_profile_id') ??
        (patientId ? rows.read('patient_profiles', patientId) : undefined));
  return { patient, treatment, typeId: (row.treatment_type_id as string | null) ?? treatment?.treatment_type_id };
};

const memberColumns = perTable((table) =>
  Object.entries(describe(table).columns).flatMap(([column, { to }]) =>
    to === 'user_organization_associations' ? [column] : [],
  ),
);

const memberNamesOf = (rows: Rows, table: TableName, versions: readonly AnyRow[]) => {
  const names: Record<string, string> = {};
  for (const column of memberColumns(table)) {
    for (const version of versions) {
      const memberId = version[column];
      const name =
        typeof memberId === 'string' && userName(rows, rows.read('user_organization_associations', memberId)?.user_id);
      if (name) names[memberId as string] = name;
    }
  }
  return names;
};

/** The names with which the history tells about a row, as they are at the time of the change. */
export const relatedNames = (
  rows: Rows,
  table: TableName,
  versions: readonly AnyRow[],
  organizationId: string,
): RelatedNames => {
  const { patient, treatment, typeId } = surroundings(rows, table, versions.at(-1) as AnyRow);
  const treatmentType = typeId ? { name: serviceName(rows, typeId, organizationId) } : undefined;
  const memberNames = memberNamesOf(rows, table, versions);
  return {
    ...(patient && { patient: { id: patient.id, firstName: patient.first_name, lastName: patient.last_name } }),
    ...(treatment && { treatment: { id: treatment.id, treatmentType: treatmentType ?? { name: null } } }),
    ...(treatmentType && { treatmentType }),
    ...(Object.keys(memberNames).length > 0 && { memberNames }),
  };
};
