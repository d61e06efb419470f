import { useCanAll } from '#/library/permissions/useCan';
import { type PaymentKind, paymentReadAbilities } from './paymentAbilities';

/** Whether the member may read all rows of a payment group, so that none is missing on the device. */
export const useSeesEveryRowOfPayment = (kind: PaymentKind): boolean => useCanAll(paymentReadAbilities(kind)).ok;
