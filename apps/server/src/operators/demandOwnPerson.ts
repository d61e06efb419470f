import { ApiError } from '../procedures/ApiError.ts';
import type { Operator } from '../procedures/base.ts';
import type { Services } from '../services.ts';
import { clinicsOf } from './demandWayIn.ts';
import { platformHistoryOf } from './platformHistory.ts';

const IS_FOREIGN = 'لا يعمل هذا المستخدم في عياداتك وحدها، ولذلك لا يمكن من هنا تغيير اسمه.';

/**
 * Refuses a reseller who changes somebody else's customer: theirs are the people of their own clinics, and those without
 * a clinic whose account they have opened. The support corrects the names of everybody who asks for it.
 */
export const demandOwnPerson = (
  services: Services,
  { userId: callerId, checker, clinics }: Operator,
  userId: string,
) => {
  const isOnlyReseller = checker.roles.includes('superadmin_reseller') && !checker.roles.includes('superadmin_support');
  if (!isOnlyReseller || !clinics.ids) return;
  const userClinics = clinicsOf(services, userId);
  const hasOpened = () =>
    platformHistoryOf(services.store)
      .about(userId)
      .some(({ action, actor_id }) => action === 'users.create' && actor_id === callerId);
  const isOwn = userClinics.length > 0 ? userClinics.every(clinics.has) : hasOpened();
  if (!isOwn) throw new ApiError('FORBIDDEN', {}, IS_FOREIGN);
};
