/*
 * Opens a form in which a patient's payment is spread over what that patient owes. The body loads
 * the debts of the locked or chosen patient and writes them into the form, where the footer, the
 * empty state and the validation can reach them without props. Permissions decide which rows can
 * be paid, whether an excess may be kept as credit, and whether an empty list may be taken to mean
 * that nothing is owed.
 */
import { type RefObject, useLayoutEffect, useMemo, useRef } from 'react';
import { useForm } from 'react-final-form';
import type { TextInput } from 'react-native';
import { FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useDerivedValue, useUntypedField } from '#/components/forms/fieldKit/useDerivedValue';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import type { FocusRef } from '#/components/layers/Modal.types';
import { Text } from '#/components/Text';
import { useDefaultCurrency } from '#/library/locale/clinicCurrencies';
import { createLogger } from '#/library/logging/createLogger';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';
import { PatientComboboxField } from '#/records/patients/pickers/PatientComboboxField';
import { usePatientName } from '#/records/patients/usePatientName';
import { hasOwnMoney } from '#/records/team/hasOwnMoney';
import { FillOutTreatmentFormModal, fillOutTreatmentForm } from '#/records/treatments/form/fillOutTreatmentForm';
import { useAreBillsArriving, useTreatmentViewer } from '#/records/treatments/list/useTreatmentViewer';
import { NON_OWN_TREATMENT_PAYMENT_DENIED, useTreatmentTransactionGates } from '#/records/treatments/transactionGates';
import { ADD_TREATMENTS } from '#/records/treatments/treatmentAbilities';
import { CREDIT_DEPOSIT_ABILITY } from '../overpayment/overpaymentAbilities';
import { CrossCurrencyQuickPaymentInput } from './CrossCurrencyQuickPaymentInput';
import { NothingOwed } from './NothingOwed';
import { PaymentFooter } from './PaymentFooter';
import type { CurrencyFilterOptions } from './quickPaymentCurrencyFilter';
import { NO_PAYABLES, type Payables, type QuickPaymentValues, validateQuickPayment } from './quickPaymentForm';
import type { PayableRow } from './quickPaymentItems';
import { usePatientDebts } from './usePatientDebts';
import { useSaveQuickPayment } from './useSaveQuickPayment';

const logger = createLogger('QuickPaymentLayer');

/**
 * The empty state and the footer both build their options here, so the button in one and the
 * checkbox in the other act on the same patient's filter. An empty id, as before a patient is
 * chosen, gives no target.
 */
const currencyFilterOf = (patientId: string | null | undefined): CurrencyFilterOptions => ({
  target: patientId ? { kind: 'patient', id: patientId } : null,
  defaultValue: false,
});

type Props = {
  organizationId: string;
  /** The patient who pays; chosen in the layer when absent. */
  lockedPatientProfileId?: string;
  isOpen: boolean;
  onOpen?: () => void;
  onClose: () => void;
  finalFocusRef?: FocusRef;
};

/** Records one amount that a patient pays for several treatments. */
export function QuickPaymentLayer({ organizationId, lockedPatientProfileId, onClose, ...layer }: Props) {
  const currency = useDefaultCurrency();
  // A changed patient, organization or default currency makes new initial values. Because of
  // keepDirtyOnReinitialize, an amount already typed survives that, while untouched fields take
  // the new value.
  const initialValues = useMemo<QuickPaymentValues>(
    () => ({
      patient_profile_id: lockedPatientProfileId ?? '',
      organizationId,
      amount: '',
      currency,
      notes: '',
      treatmentAmountsById: [],
      treatments: NO_PAYABLES,
    }),
    [lockedPatientProfileId, organizationId, currency],
  );
  const submit = useSaveQuickPayment({ organizationId, isPatientFixed: !!lockedPatientProfileId, onClose });
  const firstField = useRef<TextInput>(null);
  return (
    <FormLayer
      {...layer}
      onClose={onClose}
      title="قبض دفعة"
      about={usePatientName(lockedPatientProfileId)}
      size="xl"
      useScrollView={false}
      testID="quick-payment"
      initialFocusRef={firstField}
      wrapperProps={{
        initialValues,
        keepDirtyOnReinitialize: true,
        // The values include those that the body derives, such as the payables, not just what was
        // typed.
        validate: (values) => validateQuickPayment(values as QuickPaymentValues),
        onSubmit: submit,
      }}
      footer={<QuickPaymentLayerFooter />}
    >
      <QuickPaymentLayerBody
        organizationId={organizationId}
        lockedPatientProfileId={lockedPatientProfileId}
        initialFocusRef={firstField}
      />
    </FormLayer>
  );
}

type BodyProps = Pick<Props, 'organizationId' | 'lockedPatientProfileId'> & {
  initialFocusRef: RefObject<TextInput | null>;
};

function QuickPaymentLayerBody({ organizationId, lockedPatientProfileId, initialFocusRef }: BodyProps) {
  const form = useForm<QuickPaymentValues>();
  const chosenId = useFormValue<string>('patient_profile_id');
  // The locked id wins, so the debts are already those of the right patient in the render before
  // the effect below has updated the form.
  const patientId = lockedPatientProfileId ?? chosenId;
  useLayoutEffect(() => {
    // The page below may change to another patient while the layer is open.
    if (lockedPatientProfileId && chosenId !== lockedPatientProfileId) {
      // The footer takes the patient from the form, so a stale id there would leave its currency
      // filter on the previous patient.
      form.change('patient_profile_id', lockedPatientProfileId);
    }
  }, [form, chosenId, lockedPatientProfileId]);
  const { items, loadMore, loadingState, hasMore, error, reload, isComplete } = usePatientDebts({
    patientProfileId: patientId,
    organizationId,
  });
  const isArriving = useAreBillsArriving();
  // Memoized so that the form gets a new object only when one of these parts changes, not on every
  // render.
  const payables = useMemo<Payables>(
    () => ({ items, loadMore, loadingState, hasMore, isArriving }),
    [items, loadMore, loadingState, hasMore, isArriving],
  );
  useDerivedValue('treatments', payables);
  useUntypedField('addExcessToBalance');
  const canKeepExcess = useCan(CREDIT_DEPOSIT_ABILITY).ok;
  const readsAll = useReadsAllBills();
  // An empty list proves that nothing is owed only if it is loaded to the end, no more bills are
  // arriving, and the member may read them all.
  const isAllKnown = isComplete && !isArriving && readsAll;
  // True lets the form treat the whole amount as excess, hence the need for the credit permission
  // as well. With an empty list that is still incomplete, it stays false.
  useDerivedValue('isNothingOwed', Boolean(patientId) && isAllKnown && canKeepExcess && items.length === 0);
  const { canAddFor } = useTreatmentTransactionGates();
  // Decided for each row by the member it is assigned to, so one list can mix rows that can be
  // paid with rows that can't.
  const canPay = useMemo(() => (row: PayableRow) => canAddFor(row.assigned_organization_member_id), [canAddFor]);
  // The initial focus goes to the patient field if there is one, otherwise to this input; the two
  // conditions must stay opposite, or both would claim the same ref.
  return (
    <CrossCurrencyQuickPaymentInput
      ref={lockedPatientProfileId ? initialFocusRef : undefined}
      canPay={canPay}
      refusal={NON_OWN_TREATMENT_PAYMENT_DENIED}
      canKeepExcess={canKeepExcess}
      beforeAmount={
        !lockedPatientProfileId && (
          <PatientComboboxField<QuickPaymentValues>
            ref={initialFocusRef}
            name="patient_profile_id"
            organizationId={organizationId}
            // The choice to keep the excess as credit was made for the previous patient.
            onChoose={() => form.change('addExcessToBalance', false)}
            logger={logger}
            testID="quick-payment-patient"
          />
        )
      }
      emptyState={
        patientId ? (
          <NothingToPay patientId={patientId} error={error} onRetry={reload} />
        ) : (
          <Text className="text-center text-sm text-typography-500">اختر المريض لعرض المعالجات القابلة للدفع.</Text>
        )
      }
    />
  );
}

/** Others can't tell what the patient owes: a treatment whose price or payments the member may not read isn't listed. */
const useReadsAllBills = () => {
  const { bills, prices } = useTreatmentViewer();
  const roles = usePermissionChecker()?.roles ?? [];
  // Bills and prices of others are needed in every case, the member's own only if the roles can
  // have any. Someone who reads all of others' but not their own thus passes when hasOwnMoney is
  // false, and fails when it is true.
  return bills.others && prices.others && ((bills.own && prices.own) || !hasOwnMoney(roles));
};

type NothingProps = { patientId: string; error: unknown; onRetry: () => void };

/** Offers to add a treatment: patients may pay before theirs is recorded. */
function NothingToPay({ patientId, ...failure }: NothingProps) {
  const canAdd = useCan(ADD_TREATMENTS).ok;
  const readsAll = useReadsAllBills();
  const add = {
    label: 'إضافة معالجة',
    variant: 'outline',
    // The result isn't used here: a new treatment shows up through the patient's debts, not
    // through this call.
    onPress: () => void fillOutTreatmentForm({ patientId }),
  } as const;
  return (
    <>
      <NothingOwed
        {...failure}
        variant="patient"
        filter={currencyFilterOf(patientId)}
        hint={readsAll ? undefined : 'تظهر هنا معالجاتك وحدها، وقد يبقى على المريض ما يدفعه عن معالجات زملائك.'}
        action={canAdd ? add : undefined}
      />
      <FillOutTreatmentFormModal />
    </>
  );
}

function QuickPaymentLayerFooter() {
  // Read from the form because the footer is rendered outside the body; a locked patient is there
  // from the start through the initial values.
  const patientId = useFormValue<string>('patient_profile_id');
  return <PaymentFooter variant="patient" {...currencyFilterOf(patientId)} />;
}
