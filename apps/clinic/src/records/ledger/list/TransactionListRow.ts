import type { Enum } from '@quorvelane/domain/enums';
import type { StoredRow } from '@quorvelane/domain/tables';

export type CurrencyAmount = { currency: string | null; amount: number | null };

type Columns =
  | 'id'
  | 'kind'
  | 'amount'
  | 'currency'
  | 'preferred_display_currency'
  | 'paid_at'
  | 'due_at'
  | 'created_at'
  | 'notes'
  | 'treatment_id'
  | 'patient_profile_id'
  | 'lab_work_item_id'
  | 'expense_category_id'
  | 'payee_organization_association_id'
  | 'payment_group_id'
  | 'transfer_group_id'
  | 'wallet_id'
  | 'created_by_member_id';

/** A row of every list of money: a transaction, with the names of all that it refers to. */
export type TransactionListRow = Pick<StoredRow<'transactions'>, Columns> & {
  /** Whether the patient's number or whole name was searched for: see `exactFirst`. */
  isExact?: boolean;
  /** The recorded amounts in other currencies, the newest of each. */
  other_currency_amounts: readonly CurrencyAmount[];
  /** What is still asked for of a payment that is only promised; null for all others. */
  asked_amount: number | null;
  /** Whether nothing is asked for of a promise any more, because the treatment was paid otherwise. */
  is_void_promise: boolean;
  wallet_name: string | null;
  expense_category_name: string | null;

  /** The payment group that the row belongs to, and how many rows that has in all. */
  group_notes: string | null;
  group_kind: StoredRow<'payment_groups'>['kind'];
  group_created_by_member_id: string | null;
  group_row_count: number | null;

  created_by_user_id: string | null;
  created_by_first_name: string | null;
  created_by_last_name: string | null;

  /** The transaction's patient, or that of its treatment. */
  patient_first_name: string | null;
  patient_last_name: string | null;
  patient_archived_at: string | null;
  /** What tells the patient from others of the same name; null if there are none. */
  patient_number: string | null;

  treatment_type_name: string | null;
  tooth_ids_array: readonly Enum<'ToothId'>[];
  assigned_organization_member_id: string | null;

  /** The member who was paid. */
  organization_member_first_name: string | null;
  organization_member_last_name: string | null;
  organization_member_roles: string | null;

  /** The lab that was paid, and for what. */
  lab_payee_name: string | null;
  lab_work_item_name: string | null;
};
