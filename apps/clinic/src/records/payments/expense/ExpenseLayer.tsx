import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useSaveRecord } from '#/components/forms/fieldKit/useSaveRecord';
import { useSystem } from '#/library/data/liveQueries';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { getCurrentMemberId } from '#/library/user/queries';
import { useUser } from '#/library/user/userContext';
import { usePatientName } from '#/records/patients/usePatientName';
import { readAmount } from '#/utils/evaluateExpression';
import { countedCurrencyOf } from '../handedOver';
import { usePresetCurrency } from '../payment/usePresetCurrency';
import { ExpenseFormContent } from './ExpenseFormContent';
import { type ExpenseRecord, type ExpenseRow, expenseChanges, toExpenseRecord } from './expenseRecord';
import { readTreatmentCurrency } from './readTreatmentCurrency';
import { submitExpenseTransaction } from './submitExpenseTransaction';
import { submitPatientExpenseTransaction } from './submitPatientExpenseTransaction';

type Props = {
  isOpen: boolean;
  onClose: () => void;
  /** The expense to correct; none for a new one. */
  expense?: ExpenseRow | null;
  /** On a patient's page: the expense is for one of their treatments. */
  patientId?: string;
  /** On a treatment's page: the expense is for this treatment. */
  treatmentId?: string | null;
  onDelete?: () => void;
  /** Called after a stored expense was changed. */
  onCorrected?: (transactionId: string) => void;
};

export const TREATMENT_CURRENCY_ERROR = 'العملة المختارة لا تتطابق مع عملة المعالجة';

const failures = {
  notStored: 'حدث خطأ أثناء حفظ النفقة',
  incomplete: 'حُفظت النفقة، لكن تعذّر إكمال ما بعدها',
};

/** Records what the clinic spent, or corrects it. */
export function ExpenseLayer({ isOpen, onClose, expense, patientId, treatmentId, onDelete, onCorrected }: Props) {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  const { userId } = useUser();
  const { organizationId } = useOrganization();
  const defaultCurrency = useDefaultCurrency();
  const presetCurrency = usePresetCurrency(expense ? null : treatmentId);
  const amountField = useRef<TextInput>(null);

  const validate = async ({ treatment_id, currency: shown }: ExpenseRecord) => {
    // A lab is paid in the currency of its work.
    if (expense?.lab_work_item_id) return {};
    const currency = countedCurrencyOf(expense, shown);
    // Unchanged, they are valid even if the treatment was since priced in another currency.
    if (expense?.treatment_id === treatment_id && expense?.currency === currency) return {};
    const needed = await readTreatmentCurrency(db, treatment_id);
    return needed && currency && needed !== currency ? { currency: TREATMENT_CURRENCY_ERROR } : {};
  };

  const save = async (record: ExpenseRecord, opened: ExpenseRecord) => {
    const options = {
      values: expenseChanges(record, opened),
      existingId: opened.id,
      organizationId,
      createdByMemberId: await getCurrentMemberId(db, { userId, organizationId }),
      defaultCurrency,
    };
    const { transactionId, currency, walletKind } = patientId
      ? await submitPatientExpenseTransaction(db, { ...options, patientId })
      : await submitExpenseTransaction(db, options);
    if (opened.id) {
      trackEvent('transaction:updated', { transactionId });
      onCorrected?.(transactionId);
    } else {
      const amount = readAmount(record.amount) ?? 0;
      trackEvent('transaction:expense', { transactionId, amount, currency, walletKind });
    }
    return { ...record, id: transactionId };
  };
  const onSubmit = useSaveRecord<ExpenseRecord, ExpenseRecord>({ save, onClose, failures });

  return (
    <FormLayer
      title={expense ? 'تعديل نفقة' : 'تسجيل نفقة'}
      about={usePatientName(patientId)}
      testID="expense-form"
      isOpen={isOpen && Boolean(expense || presetCurrency)}
      onClose={onClose}
      initialFocusRef={amountField}
      wrapperProps={{
        initialValues: expense
          ? toExpenseRecord(expense)
          : { treatment_id: treatmentId, currency: presetCurrency, paid_at: new Date().toISOString() },
        // The initial values stay until the form is closed, even if the row is changed elsewhere meanwhile.
        initialValuesEqual: () => true,
        validate,
        onSubmit,
      }}
      footer={<Footer onDelete={onDelete} />}
    >
      <ExpenseFormContent
        amountRef={amountField}
        expense={expense}
        patientId={patientId}
        isTreatmentGiven={Boolean(treatmentId)}
      />
    </FormLayer>
  );
}
