import type { ReactNode, RefObject } from 'react';
import type { TextInput } from 'react-native';
import type { FormOptions } from '#/components/forms/fieldKit/EnhancedForm';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useSystem } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { getCurrentMemberId } from '#/library/user/queries';
import { useUser } from '#/library/user/userContext';
import { readTreatmentCurrency } from '../expense/readTreatmentCurrency';
import { isPaidInAnotherCurrency } from '../isPaidInAnotherCurrency';
import { type PaymentRecord, type PaymentRow, paymentChanges, toPaymentRecord } from '../payment/paymentRecord';
import { submitMemberTransaction } from './submitMemberTransaction';
import { TransactionPaidToMemberRecordFormContent } from './TransactionPaidToMemberRecordFormContent';

type Options = {
  /** The payout to correct; null for a new one. */
  recordToEdit: PaymentRow | null;
  /** Who is paid. */
  memberId: string;
  close: () => void;
  initialFocusRef: RefObject<TextInput | null>;
  /** The treatment that a new payout is for, and the currency of its price. */
  treatment?: { id: string; currency: string };
};

const failures = {
  notStored: 'حدث خطأ أثناء حفظ الدفعة. بقي ما أدخلته كما هو',
  incomplete: 'حُفظت الدفعة، لكن تعذّر إكمال ما بعدها',
};

export const PAYOUT_CURRENCY_ERROR = 'العملة لا تتطابق مع العملة المعالجة';

/** The one form of what the clinic pays a member for a treatment. */
export const useTransactionPaidToMemberRecordFormContent = ({
  recordToEdit,
  memberId,
  close,
  initialFocusRef,
  treatment,
}: Options): { formContent: ReactNode; wrapperProps: FormOptions } => {
  const { db } = useSystem();
  const { userId } = useUser();
  const { organizationId } = useOrganization();

  const now = new Date().toISOString();
  const initialValues: PaymentRecord = recordToEdit
    ? // In the currency of the treatment, whatever was handed over.
      toPaymentRecord({ ...recordToEdit, preferred_display_currency: null }, now)
    : { treatment_id: treatment?.id, currency: treatment?.currency, paid_at: now };

  const validate = async ({ treatment_id, currency }: PaymentRecord) => {
    // The treatment may have been priced in another currency since.
    if (recordToEdit?.treatment_id === treatment_id && recordToEdit?.currency === currency) return {};
    const needed = await readTreatmentCurrency(db, treatment_id);
    return needed && currency && needed !== currency ? { currency: PAYOUT_CURRENCY_ERROR } : {};
  };

  const save = async (record: PaymentRecord, opened: PaymentRecord) => {
    const { transactionId } = await submitMemberTransaction(db, {
      values: paymentChanges(record, opened, recordToEdit),
      memberId,
      createdByMemberId: await getCurrentMemberId(db, { userId, organizationId }),
    });
    return { ...record, id: transactionId };
  };
  const onSubmit = useSaveRecord<PaymentRecord, PaymentRecord>({ save, onClose: close, failures });

  return {
    formContent: (
      <TransactionPaidToMemberRecordFormContent
        initialFocusRef={initialFocusRef}
        memberId={memberId}
        isTreatmentGiven={treatment !== undefined}
        isPaidInAnotherCurrency={recordToEdit !== null && isPaidInAnotherCurrency(recordToEdit)}
      />
    ),
    wrapperProps: {
      initialValues,
      // What the form was opened with stays until it is closed, whatever arrives meanwhile.
      initialValuesEqual: () => true,
      validate,
      onSubmit,
    },
  };
};
