import type { Ability } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';

export type PaymentKind = StoredRow<'payment_groups'>['kind'];

const OWN_PAYMENTS: Ability = { on: 'own_transactions', action: 'write' };
const OTHERS_PAYMENTS: Ability = { on: 'non_own_transactions', action: 'write' };

/** What guards the date and the note of a payment of several rows: one of them is enough. */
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

/** Without all of them, some rows of a payment may be missing on the device. */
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
