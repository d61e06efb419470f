import type { Enum } from '@quorvelane/domain/enums';

type Text = string | null;

/** What the form edits of a treatment. A field that is missing is not written; one that is null is emptied. */
export type TreatmentRecord = {
  /** Of the treatment that is edited. */
  id?: Text;
  treatment_type_id?: Text;
  involved_teeth?: readonly Enum<'ToothId'>[] | null;
  label_ids?: readonly string[] | null;
  amount?: number | null;
  currency?: Text;
  assigned_organization_member_id?: Text;
  assigned_organization_member_profit_share?: number | null;
  assigned_organization_member_expense_share?: number | null;
  starts_at?: Text;
  ends_at?: Text;
  notes?: Text;
};
