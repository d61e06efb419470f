import type { RelatedNames } from '@quorvelane/domain/auditEntries';
import { spokenGenderOf } from '@quorvelane/domain/spokenGender';
import { describe, type StoredRow, type TableName } from '@quorvelane/domain/tables';
import type { AnyRow } from '../store/anyRow.ts';
import { perTable } from '../store/perTable.ts';
import type { Rows } from '../store/rows.ts';

export const fullName = (person: { first_name: string | null; last_name: string | null } | undefined): string | null =>
  [person?.first_name, person?.last_name].filter(Boolean).join(' ') || null;

export const userName = (rows: Rows, userId: string | null | undefined): string | null =>
  fullName(userId ? rows.find('user_profiles', { user_id: userId })[0] : undefined);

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
  // A payment group has its patient only in its transactions.
  const part =
    table === 'payment_groups' ? rows.find('transactions', { payment_group_id: String(row.id) })[0] : undefined;
  const patientId =
    (parent && 'patient_profile_id' in parent && parent.patient_profile_id) || (treatment ?? part)?.patient_profile_id;
  const patient =
    table === 'patient_profiles'
      ? (row as StoredRow<'patient_profiles'>)
      : (named('patient_profiles', 'patient_profile_id') ??
        (patientId ? rows.read('patient_profiles', patientId) : undefined));
  const labId = (row.lab_id as string | null) ?? (parent && 'lab_id' in parent ? parent.lab_id : null);
  const service = named('treatment_type_organization_customizations', 'treatment_type_organization_customizations_id');
  return {
    patient,
    treatment,
    labId,
    typeId: (row.treatment_type_id as string | null) ?? (service ?? treatment)?.treatment_type_id,
  };
};

/** What people call a row. Without an entry here it is its `name`; appointments and payments have none. */
const namings: { readonly [T in TableName]?: (row: StoredRow<T>, rows: Rows, organizationId: string) => unknown } = {
  patient_profiles: fullName,
  patient_profile_labels: ({ label }) => label,
  treatment_labels: ({ label }) => label,
  treatments: ({ treatment_type_id }, rows, clinic) =>
    treatment_type_id && serviceName(rows, treatment_type_id, clinic),
  treatment_types: ({ id }, rows, clinic) => serviceName(rows, id, clinic),
  treatment_type_organization_customizations: ({ name, treatment_type_id }, rows, clinic) =>
    name || (treatment_type_id && serviceName(rows, treatment_type_id, clinic)),
  lab_work_items: ({ name, lab_service_id }, rows) =>
    name || (lab_service_id && rows.read('lab_services', lab_service_id)?.name),
  form_template_versions: ({ form_template_id }, rows) =>
    form_template_id && rows.read('form_templates', form_template_id)?.name,
  files: ({ id }, rows) => rows.find('patient_documents', { file_id: id })[0]?.name,
  org_phone_numbers: ({ value }) => value,
  todos: ({ description }) => description,
  user_organization_invites: ({ invited_name }) => invited_name,
};

/** Tables whose rows name a member by `user_id`. */
const MEMBERS_BY_USER: ReadonlySet<TableName> = new Set(['permission_overrides', 'user_organization_associations']);

/** Columns by whose rows people know this one: their names are recorded even if only another column has changed. */
const NAMING_COLUMNS: ReadonlySet<string> = new Set(['form_template_id', 'form_template_version_id', 'wallet_id']);

/** The columns that refer to other rows, each with the table of these rows; all but the clinic's own. */
export const namedTables = perTable((table) =>
  Object.entries(describe(table).columns).flatMap(([column, { to }]): [string, TableName][] =>
    to && to !== 'organizations' ? [[column, to as TableName]] : [],
  ),
);

/**
 * The names with which the history tells about a row, as they are at the time of the change. Make one for all that is
 * written together: an import names the same rows thousands of times.
 */
export const makeNamer = (rows: Rows) => {
  const known = new Map<string, string | null>();
  const nameOf = (table: TableName, id: string, organizationId: string): string | null => {
    const key = `${id}/${table}`;
    const found = known.get(key);
    if (found !== undefined) return found;
    const row = rows.read(table, id);
    let name: unknown;
    if (row && table === 'user_organization_associations') {
      name = userName(rows, (row as StoredRow<'user_organization_associations'>).user_id);
    } else if (row) {
      const naming = namings[table] as ((row: unknown, rows: Rows, clinic: string) => unknown) | undefined;
      name = naming ? naming(row, rows, organizationId) : (row as unknown as AnyRow).name;
    }
    const text = typeof name === 'string' && name ? name : null;
    known.set(key, text);
    return text;
  };

  /** `versions`: the row before and after the change, as far as it was there. */
  return (table: TableName, versions: readonly AnyRow[], organizationId: string): RelatedNames => {
    const { patient, treatment, labId, typeId } = surroundings(rows, table, versions.at(-1) as AnyRow);
    const treatmentType = typeId ? { name: nameOf('treatment_types', typeId, organizationId) } : undefined;
    const memberNames: Record<string, string> = {};
    const names: Record<string, string> = {};
    for (const [column, target] of namedTables(table)) {
      const isMember = target === 'user_organization_associations';
      const ids = new Set(versions.map((version) => version[column]));
      if (!isMember && !NAMING_COLUMNS.has(column) && versions.length > 1 && ids.size === 1) continue;
      for (const id of ids) {
        const name = typeof id === 'string' && nameOf(target, id, organizationId);
        if (name) (isMember ? memberNames : names)[id as string] = name;
      }
    }
    const userId = MEMBERS_BY_USER.has(table) && versions.at(-1)?.user_id;
    const memberName = typeof userId === 'string' && userName(rows, userId);
    if (memberName) memberNames[userId] = memberName;
    const lab = labId ? nameOf('labs', labId, organizationId) : null;
    return {
      ...(patient && {
        patient: {
          id: patient.id,
          firstName: patient.first_name,
          lastName: patient.last_name,
          gender: spokenGenderOf(patient.gender),
        },
      }),
      ...(lab && { lab: { name: lab } }),
      ...(treatment && {
        treatment: {
          id: treatment.id,
          treatmentType: treatmentType ?? { name: null },
          // A discount is an amount of the price's currency, and read only by who may read prices.
          ...(table === 'treatment_discounts' && { currency: treatment.currency }),
        },
      }),
      ...(treatmentType && { treatmentType }),
      ...(Object.keys(memberNames).length > 0 && { memberNames }),
      ...(Object.keys(names).length > 0 && { names }),
    };
  };
};
