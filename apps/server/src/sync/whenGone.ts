import { type ColumnName, describe, syncedTableNames, type TableName } from '@quorvelane/domain/tables';

/**
 * Foreign keys: what becomes of a row when the one that it refers to is deleted, also if it arrives only after the
 * deletion.
 * - `remove`: it is deleted, too (cascade); `clear`: the column is set to null; `keep`: it stays as it is.
 * Without an entry, a row can't be deleted while others refer to it.
 */
type Fate = 'remove' | 'clear' | 'keep';

const fates: { readonly [T in TableName]?: { readonly [C in ColumnName<T>]?: Fate } } = {
  todo_reminders: { todo_id: 'remove' },

  patient_profile_label_associations: { patient_profile_label_id: 'remove' },
  treatment_label_associations: { treatment_id: 'remove', treatment_label_id: 'remove' },
  treatment_tooth_associations: { treatment_id: 'remove' },
  treatment_notes: { treatment_id: 'remove' },
  treatment_discounts: { treatment_id: 'remove' },
  lab_work_items: { treatment_id: 'remove' },
  patient_appointments: { treatment_id: 'clear', treatment_type_step_id: 'clear', assigned_chair_id: 'clear' },
  patient_appointment_status_events: { patient_appointment_id: 'keep' },
  patient_appointment_reminder_sends: { patient_appointment_id: 'keep' },
  patient_documents: { treatment_id: 'clear', file_id: 'clear' },
  filled_forms: { treatment_id: 'clear' },
  user_profiles: { avatar_file_id: 'clear' },

  // The money of a deleted wallet returns to the default one.
  transactions: { wallet_id: 'clear', expense_category_id: 'keep' },
  wallet_bank_details: { wallet_id: 'remove' },
  treatment_type_organization_customizations: { category_id: 'clear' },
  lab_services: { category_id: 'clear' },

  treatment_other_currency_amounts: { treatment_id: 'remove' },
  transaction_other_currency_amounts: { transaction_id: 'remove' },
  treatment_type_other_currency_amounts: { treatment_type_organization_customization_id: 'remove' },
  lab_service_other_currency_amounts: { lab_service_id: 'remove' },
  lab_work_item_other_currency_amounts: { lab_work_item_id: 'remove' },
};

export const whenGone = (table: TableName, column: string): Fate | undefined =>
  (fates[table] as Record<string, Fate> | undefined)?.[column];

export type Reference = { table: TableName; column: string; fate?: Fate };

const references = new Map<string, Reference[]>();
for (const table of syncedTableNames) {
  for (const [column, { to }] of Object.entries(describe(table).columns)) {
    if (to) references.set(to, [...(references.get(to) ?? []), { table, column, fate: whenGone(table, column) }]);
  }
}

/** The columns that refer to rows of this table. */
export const referencesTo = (table: TableName): readonly Reference[] => references.get(table) ?? [];
