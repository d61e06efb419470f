/*
 * Supplies the submit handler of the form for a patient's payment. `save` first checks the
 * permissions for the deposit and for each treatment's doctor, then records everything through
 * `submitQuickPayment`, and returns a function with the toast and the tracking. `useSavePayment`
 * calls that function after closing the form, and turns whatever `save` throws into a form error.
 */
import { useAmountText } from '#/components/money/useAmountText';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { createLogger } from '#/library/logging/createLogger';
import { useCan } from '#/library/permissions/useCan';
import { useTracking } from '#/library/tracking/useTracking';
import { getCurrentMemberId } from '#/library/user/queries';
import { useNullableUser } from '#/library/user/userContext';
import { readNumberedName } from '#/records/patients/namesakes/readNumberedName';
import { NON_OWN_TREATMENT_PAYMENT_DENIED, useTreatmentTransactionGates } from '#/records/treatments/transactionGates';
import { readAmount } from '#/utils/evaluateExpression';
import { UserFacingError } from '#/utils/UserFacingError';
import { CREDIT_DEPOSIT_ABILITY } from '../overpayment/overpaymentAbilities';
import { creditDepositOf, type QuickPaymentValues, sharedOutAmount, validateQuickPayment } from './quickPaymentForm';
import { submitQuickPayment } from './submitQuickPayment';
import { useSavePayment } from './useSavePayment';

const logger = createLogger('QuickPaymentLayer');

type Options = { organizationId: string; isPatientFixed: boolean; onClose: () => void };

/** Records what a patient paid. */
export const useSaveQuickPayment = ({ organizationId, isPatientFixed, onClose }: Options) => {
  const { db } = useSystem();
  const { userId } = useNullableUser();
  const { trackEvent } = useTracking();
  const write = useAmountText();
  const { numberFormatter } = useLocale();
  const { canAddFor } = useTreatmentTransactionGates();
  const canDeposit = useCan(CREDIT_DEPOSIT_ABILITY).ok;

  const save = async (values: QuickPaymentValues) => {
    const { treatmentAmountsById: items, patient_profile_id: patientId, currency } = values;
    const creditDeposit = creditDepositOf(values);
    // Credit needs its own permission. Without it the whole payment is refused, not just the
    // deposit.
    if (creditDeposit && !canDeposit) throw new UserFacingError('لا تملك صلاحية إضافة رصيد للمريض');
    // Whether a payment may be added depends on each treatment's doctor, so the doctors are looked
    // up first. With credit alone there are no ids and no doctors, and the check below passes.
    const doctors = await db
      .selectFrom('treatments')
      .select('assigned_organization_member_id')
      .where(
        'id',
        'in',
        items.map(({ id }) => id),
      )
      .execute();
    if (!doctors.every(({ assigned_organization_member_id: doctorId }) => canAddFor(doctorId))) {
      throw new UserFacingError(NON_OWN_TREATMENT_PAYMENT_DENIED);
    }
    // Read before saving, although only the toast needs it: if this failed after the payment was
    // stored, the form would stay open with an error and could be submitted a second time.
    const patient = await readNumberedName(db, patientId, numberFormatter);
    // An empty note is stored as null. The member's id is awaited while the arguments are built,
    // so a failure there also comes before any write.
    const { paymentGroupId, rowCount, walletKind } = await submitQuickPayment(db, {
      treatmentAmountsById: items,
      notes: values.notes || null,
      paidAt: values.paid_at ?? null,
      patientId,
      createdByMemberId: userId ? await getCurrentMemberId(db, { userId, organizationId }) : null,
      creditDeposit,
      walletKey: values.wallet_key ?? null,
    });
    // Uses only values that are already at hand, because the form is closed by the time it runs.
    return () => {
      if (!isPatientFixed) {
        // So that a patient who was chosen by mistake is noticed.
        const paid = write({ amount: readAmount(values.amount) ?? 0, currency });
        showToast({ id: 'payment-taken', text: `قُبضت دفعة من ${patient}: ${paid}`, tone: 'success' });
      }
      // `amount` covers the treatments only, whereas the toast names all that was typed; a deposit
      // is tracked by the second event. `groupSize` counts its row too, so it can exceed
      // `treatmentCount` by one.
      trackEvent('transaction:quick_payment', {
        patientId,
        amount: sharedOutAmount(items),
        currency,
        treatmentCount: items.length,
        walletKind,
        ...(paymentGroupId && { paymentGroupId }),
        groupSize: rowCount,
      });
      if (!creditDeposit) return;
      // A fixed patient tells the two ways into this form apart.
      const source = isPatientFixed ? 'quick_payment' : 'receive_payment';
      trackEvent('transaction:credit_excess_routed_to_balance', { patientId, ...creditDeposit, source });
    };
  };

  return useSavePayment({
    validate: validateQuickPayment,
    save,
    onFailure: (error) => logger.error('submit quick payment failed', error),
    onClose,
  });
};
