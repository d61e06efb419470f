/*
 * Saves a payment after reading again what is still owed for its items. `save` throws a message
 * for the user before `submit` is reached, so one item that fails a check stops the whole payment.
 * Validation, failure and closing are left to `useSavePayment`.
 */
import { roundToCents } from '@quorvelane/domain/currencies';
import { useSystem } from '#/library/data/liveQueries';
import { getCurrentMemberId } from '#/library/user/queries';
import { useNullableUser } from '#/library/user/userContext';
import type { PaymentItem } from '#/records/payments/paymentItem';
import type { PaymentDetails } from '#/records/payments/quickPayment/insertPayment';
import type { PaymentFormValues } from '#/records/payments/quickPayment/quickPaymentForm';
import { useSavePayment } from '#/records/payments/quickPayment/useSavePayment';
import { UserFacingError } from '#/utils/UserFacingError';
import type { PayablesSource } from './payables';

type AccountPayment = PaymentDetails & { items: readonly PaymentItem[] };

export type SaveAccountPaymentOptions = {
  organizationId: string;
  source: PayablesSource;
  validate: (values: PaymentFormValues) => Record<string, string>;
  submit: (payment: AccountPayment) => Promise<void>;
  onPaid?: (values: PaymentFormValues) => void;
  onFailure: (error: unknown) => void;
  onClose: () => void;
};

const PAID_MEANWHILE = 'تغيّر المبلغ المتبقّي في هذه الأثناء، لذا لم يُسجَّل شيء. تلزم مراجعة الدفعة ثم حفظها مجددًا.';

/** Records what a lab or a member was paid, if it is still owed. */
export const useSaveAccountPayment = ({
  organizationId,
  source,
  submit,
  onPaid,
  ...options
}: SaveAccountPaymentOptions) => {
  const { db, dialect, dbHelpers } = useSystem();
  const { userId } = useNullableUser();

  const save = async (values: PaymentFormValues) => {
    const { treatmentAmountsById: items, currency } = values;
    // Payments of other devices may have arrived since the items were shown.
    const build = source.createBuildQuery({ currency, ids: items.map(({ id }) => id) });
    // Without a query or rows the list is empty. `every` accepts that, but the check of amounts
    // below then refuses any positive amount.
    const owed = (await build(db, dialect, dbHelpers, '')?.execute()) ?? [];
    if (!owed.every(source.canPay)) throw new UserFacingError(source.refusal);
    // Rounded so that a remainder such as 49.999999999 counts as 50 and doesn't refuse a payment
    // of 50.
    const left = new Map(owed.map((row) => [row.id, roundToCents(Number(row.remaining_amount))]));
    // An item that is no longer among the rows has nothing left. With 50 left, 50 passes and 80 is
    // refused.
    if (items.some(({ id, amount }) => amount > (left.get(id) ?? 0))) throw new UserFacingError(PAID_MEANWHILE);
    await submit({
      items,
      notes: values.notes || null,
      paidAt: values.paid_at,
      walletKey: values.wallet_key,
      createdByMemberId: userId ? await getCurrentMemberId(db, { userId, organizationId }) : null,
    });
    // Handed back rather than called, so `useSavePayment` decides when `onPaid` runs.
    return () => onPaid?.(values);
  };

  return useSavePayment({ ...options, save });
};
