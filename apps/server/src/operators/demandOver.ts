import type { PlatformPermissionChecker } from '@quorvelane/domain/platformPermissions';
import { ApiError } from '../procedures/ApiError.ts';
import type { Store } from '../store/store.ts';
import { operatorRightsOf } from './platformGrants.ts';

const OWNER = 'superadmin_owner';

/**
 * Refuses to let an operator ban an account that may do more than theirs: the right to help clinics must not become the
 * right to take over the platform.
 */
export const demandOver = (store: Store, caller: PlatformPermissionChecker, userId: string): void => {
  const other = operatorRightsOf(store, userId);
  if (!other || userId === caller.userId || caller.roles.includes(OWNER)) return;
  if (other.roles.includes(OWNER)) {
    throw new ApiError('FORBIDDEN', {}, 'هذا حساب أحد مالكي المنصّة، ولا يغيّر فيه إلا مالك آخر.');
  }
  if (other.list().some((permission) => !caller.can(permission))) {
    throw new ApiError('FORBIDDEN', {}, 'لهذا الحساب في إدارة المنصّة صلاحيات لا يملكها حسابك.');
  }
};
