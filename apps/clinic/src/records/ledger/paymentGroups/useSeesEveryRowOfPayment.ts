import { useCanAll } from '#/library/permissions/useCan';
import { type PaymentKind, paymentReadAbilities } from './paymentAbilities';

/** Whether all rows of a payment are on the viewer's device, whoever's treatments they pay. */
export const useSeesEveryRowOfPayment = (kind: PaymentKind): boolean => useCanAll(paymentReadAbilities(kind)).ok;
