import { ApiError } from '../procedures/ApiError.ts';
import type { Operator } from '../procedures/base.ts';
import type { Services } from '../services.ts';
import { clinicsOf } from './demandWayIn.ts';
import { platformHistoryOf } from './platformHistory.ts';

const IS_FOREIGN = 'لا يعمل هذا المستخدم في عياداتك وحدها، ولذلك لا يمكن من هنا تغيير اسمه.';

/**
 * Refuses an operator who changes somebody of a clinic that is not theirs. Of people without a clinic, a reseller has
 * only those whose account they have opened.
 */
export const demandOwnPerson = (
  services: Services,
  { userId: callerId, checker, clinics }: Operator,
  userId: string,
) => {
  if (!clinics.ids) return;
  const userClinics = clinicsOf(services, userId);
  const isReseller = checker.roles.includes('superadmin_reseller');
  const hasOpened = () =>
    platformHistoryOf(services.store)
      .about(userId)
      .some(({ action, actor_id }) => action === 'users.create' && actor_id === callerId);
  const isOwn = userClinics.length > 0 ? userClinics.every(clinics.has) : !isReseller || hasOpened();
  if (!isOwn) throw new ApiError('FORBIDDEN', {}, IS_FOREIGN);
};
