import { invitesFor } from '../invites/invitesFor.ts';
import { ApiError } from '../procedures/ApiError.ts';
import type { Operator } from '../procedures/base.ts';
import type { Services } from '../services.ts';
import { platformGrantsOf } from './platformGrants.ts';

const RUNS_PLATFORM = 'هذا حساب أحد القائمين على المنصّة، ولا يغيّر طريقة الدخول إليه إلا أحد مالكيها.';
const HAS_FOREIGN_CLINIC = 'لهذا المستخدم عيادة خارج نطاق حسابك، ولذلك لا يمكن من هنا تغيير طريقة دخوله.';

/** The clinics that somebody works in, or is invited to. */
export const clinicsOf = (services: Services, userId: string): string[] =>
  [
    ...services.rows.find('user_organization_associations', { user_id: userId, disabled_at: null }),
    ...invitesFor(services, userId),
  ].flatMap(({ organization_id }) => organization_id ?? []);

/**
 * Refuses an operator who must not change how somebody signs in. Whoever can do that can enter in their place: it must
 * open neither another operator's console nor a clinic that the caller is not responsible for.
 */
export const demandWayIn = (services: Services, { checker, clinics }: Operator, userId: string): void => {
  const runsPlatform = platformGrantsOf(services.store).isOperator(userId);
  if (runsPlatform && !checker.roles.includes('superadmin_owner')) throw new ApiError('FORBIDDEN', {}, RUNS_PLATFORM);
  if (!clinicsOf(services, userId).every(clinics.has)) throw new ApiError('FORBIDDEN', {}, HAS_FOREIGN_CLINIC);
};
