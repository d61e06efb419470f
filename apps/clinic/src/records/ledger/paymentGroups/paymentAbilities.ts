import type { Ability } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';

export type PaymentKind = StoredRow<'payment_groups'>['kind'];

const OWN_PAYMENTS: Ability = { on: 'own_transactions', action: 'write' };
const OTHERS_PAYMENTS: Ability = { on: 'non_own_transactions', action: 'write' };

/** The rights to edit the date and note of a payment group; any one of them is enough. */
export const paymentEditAbilities = (kind: PaymentKind, isOwn: boolean): readonly Ability[] => {
  switch (kind) {
    case 'wallet_transfer':
      return [{ on: 'wallet_transfers', action: 'add' }];
    case 'lab_payment':
      return [{ on: isOwn ? 'own_org_expenses' : 'non_own_org_expenses', action: 'edit' }];
    case 'member_payout':
      return [{ on: 'member_payouts', action: 'edit' }];
    default:
      return isOwn ? [OWN_PAYMENTS, OTHERS_PAYMENTS] : [OTHERS_PAYMENTS];
  }
};

/** The rights to read all rows of a payment group. Without one of them, some rows may be missing on the device. */
export const paymentReadAbilities = (kind: PaymentKind): readonly Ability[] => {
  if (kind === 'wallet_transfer') return [{ on: 'wallet_transfers', action: 'read' }];
  const [own, others] =
    kind === 'lab_payment'
      ? (['own_org_expenses', 'non_own_org_expenses'] as const)
      : (['own_transactions', 'non_own_transactions'] as const);
  return [
    { on: own, action: 'read' },
    { on: others, action: 'read' },
  ];
};
