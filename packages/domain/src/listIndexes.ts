/**
 * Long lists are narrowed, sorted and counted in these alone, without reading the rows. They begin with the row's id,
 * which the engine's own indexes can't hold. With more columns the database thinks them larger than the table itself.
 */
export const LIST_INDEXES = [
  {
    name: 'patient_order',
    table: 'patient_profiles',
    columns: ['organization_id', 'archived_at', 'updated_at', 'created_at'],
  },
  {
    name: 'treatment_bills',
    table: 'treatments',
    columns: ['patient_profile_id', 'currency', 'amount', 'assigned_organization_member_id'],
  },
] as const;
