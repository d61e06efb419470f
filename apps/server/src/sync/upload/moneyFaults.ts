import { kindOfPayment } from '@quorvelane/domain/paymentGroupKinds';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { isOfKind, kindOfMoney } from '@quorvelane/domain/transactionKinds';

/**
 * Why a change of money is refused, whatever the member may do. No form and no list makes such changes:
 * - `rewritten`: what a row is, whose, and which payment it belongs to stay as they were recorded;
 * - `other_patient`: one patient's money for another's treatment;
 * - `other_treatment`: a lab's money for work that another treatment needed;
 * - `nobodys`: a payout that says not who was paid;
 * - `other_payment`: a row in a payment of another kind, or of another patient.
 */
export type MoneyFault = 'rewritten' | 'other_patient' | 'other_treatment' | 'nobodys' | 'other_payment';

type Lookup = {
  read<T extends TableName>(table: T, id: string): StoredRow<T> | undefined;
  find<T extends TableName>(table: T, where: Partial<StoredRow<T>>): StoredRow<T>[];
};
type Versions<T extends TableName> = { before?: StoredRow<T>; after: StoredRow<T> };

const isAnother = (one: string | null | undefined, other: string | null | undefined) =>
  !!one && !!other && one !== other;

const FIXED_COLUMNS = [
  'kind',
  'patient_profile_id',
  'lab_work_item_id',
  'payee_organization_association_id',
  'payment_group_id',
  'transfer_group_id',
] as const;

/** Transfers that older versions recorded get their payment, which has the note, when they are first edited. */
const isCompletedTransfer = (before: StoredRow<'transactions'>, after: StoredRow<'transactions'>) =>
  !before.payment_group_id && !!after.payment_group_id && after.payment_group_id === after.transfer_group_id;

const findInTransaction = ({ before, after }: Versions<'transactions'>, { read, find }: Lookup) => {
  const isRewritten = (column: (typeof FIXED_COLUMNS)[number]) =>
    before?.[column] !== after[column] &&
    !(column === 'payment_group_id' && before && isCompletedTransfer(before, after));
  if (before && FIXED_COLUMNS.some(isRewritten)) return 'rewritten';
  const { kind, treatment_id: treatmentId, payment_group_id: groupId, patient_profile_id: patientId } = after;
  const treatment = treatmentId && treatmentId !== before?.treatment_id ? read('treatments', treatmentId) : undefined;
  if (isAnother(treatment?.patient_profile_id, patientId)) return 'other_patient';
  const work = treatment && after.lab_work_item_id ? read('lab_work_items', after.lab_work_item_id) : undefined;
  if (isAnother(work?.treatment_id, treatmentId)) return 'other_treatment';
  if (before || !kind) return undefined;
  if (kindOfMoney(kind)?.whose === 'member' && !after.payee_organization_association_id) return 'nobodys';
  const payment = groupId ? kindOfPayment(read('payment_groups', groupId)?.kind) : undefined;
  if (payment && !isOfKind(payment.consistsOf, kind)) return 'other_payment';
  // A lab is paid at once for work on many patients.
  const isOfPatient = patientId && groupId && payment?.whose !== 'lab';
  const siblings = isOfPatient ? find('transactions', { payment_group_id: groupId }) : [];
  return siblings.some((sibling) => isAnother(sibling.patient_profile_id, patientId)) ? 'other_payment' : undefined;
};

const findInTreatment = ({ before, after }: Versions<'treatments'>, { find }: Lookup) => {
  if (!before || !isAnother(before.patient_profile_id, after.patient_profile_id)) return undefined;
  const isPaid = find('transactions', { treatment_id: after.id }).some(({ patient_profile_id }) =>
    isAnother(patient_profile_id, after.patient_profile_id),
  );
  return isPaid ? 'other_patient' : undefined;
};

const findInLabWork = ({ before, after }: Versions<'lab_work_items'>, { find }: Lookup) =>
  isAnother(before?.treatment_id, after.treatment_id) && find('transactions', { lab_work_item_id: after.id }).length > 0
    ? 'other_treatment'
    : undefined;

/** `read` returns rows as the transaction leaves them; a deleted one is no fault. `find` may leave out new rows. */
export const findMoneyFault = (
  table: TableName,
  versions: { before?: StoredRow<TableName>; after: StoredRow<TableName> },
  lookup: Lookup,
): MoneyFault | undefined => {
  switch (table) {
    case 'transactions':
      return findInTransaction(versions as Versions<'transactions'>, lookup);
    case 'treatments':
      return findInTreatment(versions as Versions<'treatments'>, lookup);
    case 'lab_work_items':
      return findInLabWork(versions as Versions<'lab_work_items'>, lookup);
    case 'payment_groups': {
      const { before, after } = versions as Versions<'payment_groups'>;
      return before && before.kind !== after.kind ? 'rewritten' : undefined;
    }
    default:
      return undefined;
  }
};
