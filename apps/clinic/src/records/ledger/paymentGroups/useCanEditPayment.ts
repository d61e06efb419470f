import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCanAny } from '#/library/permissions/useCan';
import { type PaymentKind, paymentEditAbilities } from './paymentAbilities';

/** Whether the viewer may change a payment of several rows, by who recorded it. */
export const useCanEditPayment = (createdByMemberId: string | null, kind: PaymentKind): boolean => {
  const viewer = usePermissionChecker()?.memberId;
  const isOwn = createdByMemberId !== null && createdByMemberId === viewer;
  return useCanAny(paymentEditAbilities(kind, isOwn)).ok;
};
