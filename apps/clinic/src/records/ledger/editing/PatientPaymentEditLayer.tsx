/*
 * Shows the form for changing a stored payment or credit deposit of a patient. A hook turns the
 * row into the fields and the wrapper's props, and the layer puts a title, the patient's name and
 * a footer around them. Hook and layer share the close callback and the focus ref.
 */
import { PATIENT_CREDIT_DEPOSIT_KINDS } from '@quorvelane/domain/transactionKinds';
import { useRef } from 'react';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import { useOrganization } from '#/library/user/organizationContext';
import { useTransactionPaidByPatientRecordFormContent } from '#/records/payments/payment/useTransactionPaidByPatientRecordFormContent';
import type { TransactionListRow } from '../list/TransactionListRow';
import { patientNameOf } from '../rows/describeTransaction';

type Props = {
  payment: TransactionListRow;
  isOpen: boolean;
  onClose: () => void;
  /** Whether the page already shows which treatment was paid. */
  isTreatmentGiven: boolean;
  /**
   * Undefined for a row that may not be deleted; the footer gets it as it is.
   */
  onDelete?: () => void;
};

/** Edits a patient's payment or deposit of credit. */
export function PatientPaymentEditLayer({ payment, isOpen, onClose, isTreatmentGiven, onDelete }: Props) {
  const { organizationId } = useOrganization();
  const firstField = useRef<{ focus: () => void }>(null);
  const { formContent, wrapperProps } = useTransactionPaidByPatientRecordFormContent({
    recordToEdit: payment,
    patientId: payment.patient_profile_id ?? '',
    organizationId,
    close: onClose,
    initialFocusRef: firstField,
    readOnlyFields: isTreatmentGiven ? { treatment_id: 'hidden' } : {},
  });
  // Affects only the title: the hook gets the row in the same way for a deposit and for a payment.
  const isDeposit = PATIENT_CREDIT_DEPOSIT_KINDS.some((kind) => kind === payment.kind);
  return (
    <FormLayer
      title={isDeposit ? 'تعديل إيداع رصيد' : 'تعديل دفعة مالية'}
      about={patientNameOf(payment) || undefined}
      testID="payment-edit-form"
      isOpen={isOpen}
      onClose={onClose}
      initialFocusRef={firstField}
      wrapperProps={wrapperProps}
      footer={<Footer onDelete={onDelete} />}
    >
      {formContent}
    </FormLayer>
  );
}
