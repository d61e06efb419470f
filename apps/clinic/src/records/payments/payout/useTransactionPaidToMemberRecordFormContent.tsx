/*
 * Prepares the form for paying a member or correcting such a payment, and saves it. The hook
 * returns the fields and the options for the form around them. On submit, `validate` compares the
 * currency with the treatment's, then `save` asks for confirmation if the member would get more
 * than their share, and after that `submitMemberTransaction` writes the row. `recordToEdit` runs
 * through all these steps, because a stored payout already counts in the sums it is checked
 * against.
 */
import { sql } from 'kysely';
import type { ReactNode, RefObject } from 'react';
import type { TextInput } from 'react-native';
import { useConfirmAsync } from '#/components/alert/useConfirm';
import type { FormOptions } from '#/components/forms/fieldKit/EnhancedForm';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useAmountText } from '#/components/money/useAmountText';
import { useSystem } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { getCurrentMemberId } from '#/library/user/queries';
import { useUser } from '#/library/user/userContext';
import { memberCommissions } from '#/records/money/memberShare/memberCommissionSql';
import { readAmount } from '#/utils/evaluateExpression';
import { excessQuestion } from '../excessQuestion';
import { readTreatmentCurrency } from '../expense/readTreatmentCurrency';
import { countedCurrencyOf } from '../handedOver';
import { type PaymentRecord, type PaymentRow, paymentChanges, toPaymentRecord } from '../payment/paymentRecord';
import { submitMemberTransaction } from './submitMemberTransaction';
import { TransactionPaidToMemberRecordFormContent } from './TransactionPaidToMemberRecordFormContent';

type Options = {
  /** The payout to correct; null for a new one. */
  recordToEdit: PaymentRow | null;
  /** The member who is paid. */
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

/** The form of what the clinic pays a member for a treatment. */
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
  const write = useAmountText();
  const confirm = useConfirmAsync();

  // A new payout starts with the current time as its payment date, so it counts as paid unless the
  // date is cleared.
  const initialValues: PaymentRecord = recordToEdit
    ? toPaymentRecord(recordToEdit)
    : { treatment_id: treatment?.id, currency: treatment?.currency, paid_at: new Date().toISOString() };

  const validate = async ({ treatment_id, currency: shown }: PaymentRecord) => {
    // For a payout handed over in another currency, the form shows that currency, so the one it
    // counts in is worked out before comparing.
    const currency = countedCurrencyOf(recordToEdit, shown);
    // Unchanged, they are valid even if the treatment was since priced in another currency.
    if (recordToEdit?.treatment_id === treatment_id && recordToEdit?.currency === currency) return {};
    // If either currency is unknown, no mismatch is reported. An empty currency is caught by the
    // field's own validation, and a new payout for a deleted treatment is refused when it is
    // saved.
    const needed = await readTreatmentCurrency(db, treatment_id);
    return needed && currency && needed !== currency ? { currency: PAYOUT_CURRENCY_ERROR } : {};
  };

  /** The question to ask if the member would get more than their share of the treatment. */
  const findQuestion = async (record: PaymentRecord, opened: PaymentRecord) => {
    const { treatment_id, amount, paid_at } = record;
    const currency = countedCurrencyOf(recordToEdit, record.currency);
    // True if the stored payout is already part of what was paid for this treatment. One without a
    // date, or moved here from another treatment, is not.
    const isCounted = Boolean(recordToEdit?.paid_at) && recordToEdit?.treatment_id === treatment_id;
    // Nothing is asked while the payout has no treatment or date, or if it was already counted and
    // its amount stays the same, as when just a note is corrected.
    if (!treatment_id || !paid_at || (isCounted && readAmount(opened.amount) === readAmount(amount))) return undefined;
    // Without a price, or once the treatment is assigned to someone else, no row comes back and no
    // question is asked.
    const isEarned = sql<boolean>`treatments.id = ${treatment_id} and treatments.amount is not null
      and treatments.assigned_organization_member_id = ${memberId}`;
    // Counts the share of the whole price, including what the patient hasn't paid yet, as the
    // treatment picker does.
    const options = { includeUnrealized: true, payeeMemberId: memberId };
    const earned = await memberCommissions(db, isEarned, options).executeTakeFirst();
    if (!earned?.currency || earned.currency !== currency) return undefined;
    // The payout's old amount is added back, or it would be counted against itself. With a share
    // of 300, 200 paid and 50 of that from this payout, 300 - 200 + 50 = 150 may be paid.
    const left = earned.member_share - earned.paid_to_member + (isCounted ? (recordToEdit?.amount ?? 0) : 0);
    // Converts what was handed over into the currency it counts in: 60 at a rate of 2 is compared
    // as 120. Without a rate the amount is taken as it is.
    const paid = (readAmount(amount) ?? 0) * (opened.rate?.buy_rate ?? 1);
    return excessQuestion({ paid, left, currency, of: 'الباقي من حصة الطبيب', write });
  };

  const save = async (record: PaymentRecord, opened: PaymentRecord) => {
    // Asked before anything is written, so declining returns null and leaves the database
    // unchanged.
    const question = await findQuestion(record, opened);
    if (question && !(await confirm({ ...question, confirmLabel: 'حفظ', isPlain: true }))) return null;
    const { transactionId } = await submitMemberTransaction(db, {
      values: paymentChanges(record, opened),
      memberId,
      createdByMemberId: await getCurrentMemberId(db, { userId, organizationId }),
    });
    // Carries the stored id, which a new payout doesn't have until it is written.
    return { ...record, id: transactionId };
  };
  const onSubmit = useSaveRecord<PaymentRecord, PaymentRecord>({ save, onClose: close, failures });

  return {
    formContent: (
      <TransactionPaidToMemberRecordFormContent
        initialFocusRef={initialFocusRef}
        memberId={memberId}
        isTreatmentGiven={treatment !== undefined}
        payout={recordToEdit}
      />
    ),
    wrapperProps: {
      initialValues,
      // The initial values stay until the form is closed, even if the row is changed elsewhere meanwhile.
      initialValuesEqual: () => true,
      validate,
      onSubmit,
    },
  };
};
