import { kindOfPayment } from '@quorvelane/domain/paymentGroupKinds';
import type { Ability } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';

export type PaymentKind = StoredRow<'payment_groups'>['kind'];

const OWN_PAYMENTS: Ability = { on: 'own_transactions', action: 'write' };
const OTHERS_PAYMENTS: Ability = { on: 'non_own_transactions', action: 'write' };

/** The rights to edit the date and note of a payment group; any one of them is enough. */
export const paymentEditAbilities = (kind: PaymentKind, isOwn: boolean): readonly Ability[] => {
  switch (kindOfPayment(kind)?.whose) {
    case 'clinic':
      return [{ on: 'wallet_transfers', action: 'add' }];
    case 'lab':
      return [{ on: isOwn ? 'own_org_expenses' : 'non_own_org_expenses', action: 'edit' }];
    case 'member':
      return [{ on: 'member_payouts', action: 'edit' }];
    case 'patient':
    case undefined:
      return isOwn ? [OWN_PAYMENTS, OTHERS_PAYMENTS] : [OTHERS_PAYMENTS];
  }
};

/** The rights to read all rows of a payment group. Without one of them, some rows may be missing on the device. */
export const paymentReadAbilities = (kind: PaymentKind): readonly Ability[] => {
  const reads = (...resources: string[]) => resources.map((on) => ({ on, action: 'read' }));
  switch (kindOfPayment(kind)?.whose) {
    case 'clinic':
      return reads('wallet_transfers');
    case 'lab':
      return reads('own_org_expenses', 'non_own_org_expenses');
    case 'member':
    case 'patient':
    case undefined:
      return reads('own_transactions', 'non_own_transactions');
  }
};
