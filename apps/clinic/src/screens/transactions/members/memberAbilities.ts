import type { Ability } from '@quorvelane/domain/permissions';

/** Nobody pays out to themselves without the right to pay others. */
export const PAY_MEMBERS: Ability = { on: 'non_own_transactions', action: 'add' };

/** What reading a member's money takes. */
export const readMemberMoney = (isViewingSelf: boolean): Ability => ({
  on: isViewingSelf ? 'own_transactions' : 'non_own_transactions',
  action: 'read',
});
