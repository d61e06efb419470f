/*
 * Prepares the form in which a patient's payment is entered or a payment or deposit is corrected,
 * and saves what it returns. The initial values come from the stored row, or from presets once the
 * treatment's currency is known. On submit, validation makes sure that a treatment is chosen where
 * one is needed and that a rate exists. Saving then reads the treatment afresh, works out the
 * changes and the rate, asks about amounts that look wrong, and only then writes and tracks the
 * event.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { PATIENT_CREDIT_DEPOSIT_KINDS } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import type { ReactNode, RefObject } from 'react';
import { useConfirmAsync } from '#/components/alert/useConfirm';
import type { FormOptions, FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { isBlank } from '#/components/forms/validators';
import { useAmountText } from '#/components/money/useAmountText';
import { useSystem } from '#/library/data/liveQueries';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useCan } from '#/library/permissions/useCan';
import { useTracking } from '#/library/tracking/useTracking';
import { getCurrentMemberId } from '#/library/user/queries';
import { useUser } from '#/library/user/userContext';
import { getClosestCurrencyRate } from '#/records/money/rates/currencyRates';
import { createBuildTreatmentPaymentStateQuery } from '#/records/money/treatmentPaymentSql';
import { readAmount } from '#/utils/evaluateExpression';
import { UserFacingError } from '#/utils/UserFacingError';
import { CREDIT_READ_ABILITY } from '../credit/usePatientBalance';
import {
  type PaymentRecord,
  type PaymentRow,
  paymentChanges,
  type ReadOnlyFields,
  settlingRate,
  toPaymentRecord,
} from './paymentRecord';
import { questionForPayment } from './questionForPayment';
import { MISSING_RATE_ERROR, submitPatientTransaction } from './submitPatientTransaction';
import { TransactionPaidByPatientRecordFormContent } from './TransactionPaidByPatientRecordFormContent';
import { usePresetCurrency } from './usePresetCurrency';

type Options = {
  /** The payment or deposit to correct; null for a new payment. */
  recordToEdit: PaymentRow | null;
  /** Called with null after the correction was saved. */
  setRecordToEdit?: (record: null) => void;
  patientId: string;
  organizationId: string;
  close: () => void;
  initialFocusRef: RefObject<{ focus: () => void } | null>;
  /** Initial values of a new payment. */
  initialValues?: Pick<PaymentRecord, 'treatment_id' | 'currency'>;
  readOnlyFields?: ReadOnlyFields;
};

/**
 * `incomplete` tells the user that the payment itself is stored; entering it again would book it a
 * second time.
 */
const failures = {
  notStored: 'حدث خطأ أثناء حفظ الدفعة. بقي ما أدخلته كما هو',
  incomplete: 'حُفظت الدفعة، لكن تعذّر إكمال ما بعدها',
};

/**
 * Thrown for a new payment whose treatment can't be read any more at the moment of saving.
 */
export const PAID_TREATMENT_GONE_ERROR = 'لم تُحفظ الدفعة: حُذفت هذه المعالجة في هذه الأثناء، أو لم تعد متاحة لك.';

const readTreatment = (db: Kysely<ClinicDatabase>, treatmentId: string | null | undefined) =>
  createBuildTreatmentPaymentStateQuery(treatmentId ?? '')(db).executeTakeFirst();

/**
 * The form of a patient's payment for a treatment, or of a deposit of credit.
 *
 *     const { formContent, wrapperProps } = useTransactionPaidByPatientRecordFormContent({ ... });
 *     <FormLayer title="إضافة دفعة مالية" wrapperProps={wrapperProps} footer={<Footer />}>{formContent}</FormLayer>
 */
export const useTransactionPaidByPatientRecordFormContent = ({
  recordToEdit,
  setRecordToEdit,
  patientId,
  organizationId,
  close,
  initialFocusRef,
  initialValues: preset = {},
  readOnlyFields = {},
}: Options): { formContent: ReactNode; wrapperProps: FormOptions } => {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  const { userId } = useUser();
  const defaultCurrency = useDefaultCurrency();
  const write = useAmountText();
  const confirm = useConfirmAsync();
  const isCreditKnown = useCan(CREDIT_READ_ABILITY).ok;
  // False for a new payment, since there is no stored kind: this form only corrects deposits and
  // doesn't create them.
  const isCreditDeposit = PATIENT_CREDIT_DEPOSIT_KINDS.some((kind) => kind === recordToEdit?.kind);

  // Passing null skips the query when a stored row or a preset already settles the currency.
  const presetCurrency = usePresetCurrency(recordToEdit || preset.currency ? null : preset.treatment_id);
  // False only while the treatment's currency is loading; the fields aren't rendered until then.
  const isReady = presetCurrency !== undefined;
  // Built anew on each render, with a new `paid_at` each time for a new payment.
  // `initialValuesEqual` below keeps this from resetting what the user has typed.
  const initialValues: PaymentRecord = recordToEdit
    ? toPaymentRecord(recordToEdit)
    : {
        ...preset,
        currency: preset.currency || presetCurrency || '',
        paid_at: new Date().toISOString(),
      };

  /** Undefined where no rate is needed, null where the clinic has none. */
  const findRate = async (
    { currency, paid_at: paidAt }: PaymentRecord,
    treatmentCurrency: string | null | undefined,
  ) =>
    currency && treatmentCurrency && currency !== treatmentCurrency
      ? getClosestCurrencyRate(db, {
          organizationId,
          paidAt: typeof paidAt === 'string' ? new Date(paidAt) : new Date(),
          fromCurrency: currency,
          toCurrency: treatmentCurrency,
        })
      : undefined;

  const validate = async (record: PaymentRecord) => {
    // Only a deposit may go without a treatment.
    if (!record.treatment_id) return isCreditDeposit ? {} : { treatment_id: 'يجب اختيار المعالجة' };
    const treatment = await readTreatment(db, record.treatment_id);
    // Null and undefined must stay apart: null means that a needed rate is missing and blocks the
    // form, undefined that none is needed. A treatment that has vanished also gives undefined and
    // passes here; `save` catches it for a new payment.
    return (await findRate(record, treatment?.currency)) === null ? { currency: MISSING_RATE_ERROR } : {};
  };

  // Stores the record and returns it with its id, or returns null with nothing written if the user
  // declines the question.
  const save = async (record: PaymentRecord, opened: PaymentRecord) => {
    // Read again rather than taken from `validate`, because the remaining amount may have changed
    // since.
    const treatment = await readTreatment(db, record.treatment_id);
    const values = paymentChanges(record, opened);
    const found = await findRate(record, treatment?.currency);
    // With 100 left, a `buy_rate` of 3 and 33.33 entered, 100 / 3 is within a cent of 33.33, so
    // the rate becomes 100 / 33.33, about 3.0003, and the payment covers the full 100. A null or
    // undefined rate passes through untouched.
    const rate = found && settlingRate(found, readAmount(record.amount) ?? 0, treatment?.remaining_amount ?? 0);
    // Only a new payment takes the rate found here. A correction keeps the one from
    // `paymentChanges`, which is null once the currency or treatment has changed, so that
    // `submitPatientTransaction` looks it up.
    if (!opened.id) {
      if (!treatment) throw new UserFacingError(PAID_TREATMENT_GONE_ERROR);
      values.rate = rate;
    }
    // Must come before the write, as the question is about what is still left to pay without this
    // change.
    const question = questionForPayment({ record, opened, stored: recordToEdit, treatment, rate, write });
    const isAgreed = !question || (await confirm({ ...question, confirmLabel: 'حفظ', isPlain: true }));
    if (!isAgreed) return null;
    const { transactionId, walletKind } = await submitPatientTransaction(db, {
      values,
      patientId,
      organizationId,
      defaultCurrency,
      createdByMemberId: await getCurrentMemberId(db, { userId, organizationId }),
      isCreditKnown,
    });
    if (opened.id) {
      trackEvent('transaction:updated', { transactionId });
    } else {
      // `amount` is as entered and so belongs to `originalCurrency`; `currency` is that of the
      // treatment.
      trackEvent('transaction:patient_payment', {
        transactionId,
        patientId,
        treatmentId: record.treatment_id,
        amount: readAmount(record.amount),
        currency: treatment?.currency || defaultCurrency,
        originalCurrency: record.currency,
        walletKind,
        groupSize: 1,
      });
    }
    return { ...record, id: transactionId };
  };
  const onClose = () => {
    close();
    setRecordToEdit?.(null);
  };
  const onSubmit = useSaveRecord<PaymentRecord, PaymentRecord>({ save, onClose, failures });

  return {
    formContent: isReady && (
      <TransactionPaidByPatientRecordFormContent
        initialFocusRef={initialFocusRef}
        patientProfileId={patientId}
        readOnlyFields={readOnlyFields}
        isCreditDeposit={isCreditDeposit}
      />
    ),
    wrapperProps: {
      keepDirtyOnReinitialize: false,
      initialValues,
      // Once the currency is known, the initial values stay until the form is closed, even if the row changes
      // meanwhile.
      initialValuesEqual: (_next, opened) => !isBlank((opened as FormValues | undefined)?.currency),
      validate,
      onSubmit,
    },
  };
};
