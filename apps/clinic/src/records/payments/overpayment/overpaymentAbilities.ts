import { type Ability, classifyTransaction } from '@quorvelane/domain/permissions';
import { treatmentTransactionAbility } from '#/records/treatments/transactionGates';
import type { PlanShape } from './planPaymentConsumption';

/** Giving a patient credit: money that is for no treatment yet is nobody's own. */
export const CREDIT_DEPOSIT_ABILITY: Ability = classifyTransaction({
  op: 'insert',
  kind: 'paid_by_patient_as_credit',
  treatmentId: null,
  treatmentAssignedMemberId: null,
  createdByMemberId: null,
  viewerMemberId: '',
});

export const CONVERT_OVERPAYMENT_LABEL = 'تحويل الزيادة إلى رصيد';

/** All that a conversion needs. */
export const overpaymentConversionAbilities = (
  isOwnTreatment: boolean,
  { shrinks, removes, deposits }: PlanShape,
): Ability[] => [
  ...(deposits ? [CREDIT_DEPOSIT_ABILITY] : []),
  ...(shrinks ? [treatmentTransactionAbility(isOwnTreatment, 'write')] : []),
  ...(removes ? [treatmentTransactionAbility(isOwnTreatment, 'delete')] : []),
];
