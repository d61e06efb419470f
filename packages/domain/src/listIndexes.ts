import { soundSql } from './arabic.ts';

/** Equal for patients who are called alike. The row is that of `patient_profiles`, as it is named in the query. */
export const patientSoundSql = (row = '') =>
  soundSql(`coalesce(${row}first_name, '') || coalesce(${row}last_name, '')`);

/**
 * Covering indexes: long lists are filtered, sorted and counted in these alone, and `completedList` reads all else for
 * the rows that are shown. The sums of the wallets come from one, too.
 *
 * They hold the row's id, which PowerSync's own indexes can't. SQLite estimates an index's size by its columns, and
 * counts an expression as less than the column `id`. So wide indexes that are scanned have `CAST(id as TEXT)`: with
 * `id` they would seem larger than the table.
 */
export const LIST_INDEXES = [
  {
    name: 'patient_order',
    table: 'patient_profiles',
    columns: ['id', 'organization_id', 'archived_at', 'updated_at', 'created_at'],
  },
  {
    name: 'patient_namesakes',
    table: 'patient_profiles',
    columns: [patientSoundSql(), 'organization_id', 'CAST(id as TEXT)'],
  },
  {
    name: 'patient_files',
    table: 'patient_profiles',
    columns: ['org_local_id', 'organization_id', 'CAST(id as TEXT)'],
  },
  {
    name: 'treatment_bills',
    table: 'treatments',
    columns: ['id', 'patient_profile_id', 'currency', 'amount', 'assigned_organization_member_id'],
  },
  {
    name: 'treatment_order',
    table: 'treatments',
    columns: [
      'created_at',
      'CAST(id as TEXT)',
      'patient_profile_id',
      'treatment_type_id',
      'assigned_organization_member_id',
      'starts_at',
      'ends_at',
      'updated_at',
    ],
  },
  {
    name: 'treatment_starts',
    table: 'treatments',
    columns: [
      'starts_at',
      'CAST(id as TEXT)',
      'patient_profile_id',
      'treatment_type_id',
      'ends_at',
      'amount',
      'currency',
    ],
  },
  {
    name: 'treatment_earnings',
    table: 'treatments',
    // Only the clinic's figures ask for the id in this form. With the usual one, SQLite would choose this index for
    // lists, too, and read the rows for what it lacks.
    columns: [
      "CAST(id || '' as TEXT)",
      'patient_profile_id',
      'treatment_type_id',
      'assigned_organization_member_id',
      'assigned_organization_member_profit_share',
      'assigned_organization_member_expense_share',
      'starts_at',
      'ends_at',
      'amount',
      'currency',
    ],
  },
  {
    name: 'treatments_of_service',
    table: 'treatments',
    columns: ['treatment_type_id', 'CAST(id as TEXT)'],
  },
  {
    name: 'task_order',
    table: 'todos',
    columns: [
      'organization_id',
      'completed_at',
      'updated_at',
      'created_at',
      'CAST(id as TEXT)',
      'due_at',
      'order_key',
      'assigned_organization_member_id',
    ],
  },
  {
    name: 'wallet_totals',
    table: 'transactions',
    // The clinic doesn't come first: SQLite would prefer this index to better ones for all queries of a clinic's money.
    columns: [
      'preferred_display_currency',
      'organization_id',
      'wallet_id',
      'currency',
      'kind',
      'amount',
      'paid_at',
      'id',
    ],
  },
  {
    name: 'transaction_order',
    table: 'transactions',
    columns: [
      'paid_at',
      'payment_group_id',
      'CAST(id as TEXT)',
      'organization_id',
      'kind',
      'amount',
      'currency',
      'preferred_display_currency',
      'wallet_id',
      'patient_profile_id',
      'treatment_id',
      'payee_organization_association_id',
      'expense_category_id',
      'due_at',
      'created_at',
    ],
  },
] as const;

/**
 * The rowids of a table's rows, which every index contains. Several lists of matches are intersected by them without
 * reading any row.
 */
export const PLACE_VIEWS = [
  {
    name: 'appointment_places',
    table: 'patient_appointments',
    columns: [
      'id',
      'starts_at',
      'patient_profile_id',
      'treatment_id',
      'assigned_organization_member_id',
      'assigned_chair_id',
    ],
  },
  {
    name: 'transaction_places',
    table: 'transactions',
    columns: [
      'id',
      'organization_id',
      'paid_at',
      'kind',
      'amount',
      'currency',
      'treatment_id',
      'patient_profile_id',
      'payee_organization_association_id',
      'expense_category_id',
      'lab_work_item_id',
    ],
  },
] as const;
