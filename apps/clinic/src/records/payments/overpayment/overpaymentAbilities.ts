import { type Ability, classifyTransaction } from '@quorvelane/domain/permissions';
import { treatmentTransactionAbility } from '#/records/treatments/transactionGates';
import type { PlanShape } from './planPaymentConsumption';

/** The right to give a patient credit. Credit is for no treatment yet, so it is never a member's "own" money. */
export const CREDIT_DEPOSIT_ABILITY: Ability = classifyTransaction({
  op: 'insert',
  kind: 'paid_by_patient_as_credit',
  treatmentId: null,
  treatmentAssignedMemberId: null,
  createdByMemberId: null,
  viewerMemberId: '',
});

export const CONVERT_OVERPAYMENT_LABEL = 'تحويل الزيادة إلى رصيد';

/** The rights that a conversion needs. */
export const overpaymentConversionAbilities = (
  isOwnTreatment: boolean,
  { shrinks, removes, deposits }: PlanShape,
): Ability[] => [
  ...(deposits ? [CREDIT_DEPOSIT_ABILITY] : []),
  ...(shrinks ? [treatmentTransactionAbility(isOwnTreatment, 'write')] : []),
  ...(removes ? [treatmentTransactionAbility(isOwnTreatment, 'delete')] : []),
];
