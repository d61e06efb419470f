import { type Ability, mayPayTo } from '@quorvelane/domain/permissions';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';

export const PAY_MEMBERS: Ability = { on: 'member_payouts', action: 'add' };

/** Whether the viewer may pay this member. */
export const useCanPayMember = (memberId: string): boolean => {
  const viewer = usePermissionChecker();
  return useCan(PAY_MEMBERS).ok && viewer !== null && mayPayTo(memberId, viewer);
};

/** The right that reading a member's money takes. */
export const readMemberMoney = (isViewingSelf: boolean): Ability => ({
  on: isViewingSelf ? 'own_transactions' : 'non_own_transactions',
  action: 'read',
});
