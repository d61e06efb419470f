import { ApiError } from '../procedures/ApiError.ts';
import type { Operator } from '../procedures/base.ts';
import type { Services } from '../services.ts';
import { operatorRightsOf } from './platformGrants.ts';

const OWNER = 'superadmin_owner';

/**
 * Refuses to let an operator ban an account, or lift its ban, that is gone, their own, or may do more than theirs: the
 * right to help clinics must not become the right to take over the platform.
 */
export const demandBannable = ({ accounts, store }: Services, caller: Operator, userId: string): void => {
  if (!accounts.findAccount({ id: userId })) throw new ApiError('NOT_FOUND', {}, 'لم يعد هذا الحساب موجودًا.');
  if (userId === caller.userId) throw new ApiError('FORBIDDEN', {}, 'لا يمكن لأحد أن يحظر حسابه الشخصي.');
  const { checker } = caller;
  const other = operatorRightsOf(store, userId);
  if (!other || checker.roles.includes(OWNER)) return;
  if (other.roles.includes(OWNER)) {
    throw new ApiError('FORBIDDEN', {}, 'هذا حساب أحد مالكي المنصّة، ولا يغيّر فيه إلا مالك آخر.');
  }
  if (other.list().some((permission) => !checker.can(permission))) {
    throw new ApiError('FORBIDDEN', {}, 'لهذا الحساب في إدارة المنصّة صلاحيات لا يملكها حسابك.');
  }
};
