import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCanAny } from '#/library/permissions/useCan';
import { type PaymentKind, paymentEditAbilities } from './paymentAbilities';

/** Whether the member may edit a payment group; it depends on who recorded it. */
export const useCanEditPayment = (createdByMemberId: string | null, kind: PaymentKind): boolean => {
  const viewer = usePermissionChecker()?.memberId;
  const isOwn = createdByMemberId !== null && createdByMemberId === viewer;
  return useCanAny(paymentEditAbilities(kind, isOwn)).ok;
};
