/*
 * Opens a form layer for a new payment whose treatment is fixed by the caller. The form hook
 * supplies both the fields and the wrapperProps that FormLayer needs, so the two have to come from
 * the same call. Closing the layer and the hook's own close both end in onClose.
 */
import { useRef } from 'react';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import type { ResponsiveLayerProps } from '#/components/layers/ResponsiveLayer';
import { DOT } from '#/components/lists/WholeParts';
import { useOrganization } from '#/library/user/organizationContext';
import { usePatientName } from '#/records/patients/usePatientName';
import { useTransactionPaidByPatientRecordFormContent } from './useTransactionPaidByPatientRecordFormContent';

type Props = Pick<ResponsiveLayerProps, 'finalFocusRef'> & {
  patientId: string;
  treatmentId: string;
  /**
   * Named in the layer's subtitle after the patient; may be missing.
   */
  service?: string | null;
  /** The currency in which the treatment is priced. */
  currency?: string | null;
  isOpen: boolean;
  onClose: () => void;
};

/** Takes a payment for one treatment. */
export function TreatmentPaymentLayer({
  patientId,
  treatmentId,
  service,
  currency,
  isOpen,
  onClose,
  finalFocusRef,
}: Props) {
  const { organizationId } = useOrganization();
  // Shared by the hook, which attaches it to a field, and the layer, which focuses it on opening.
  const firstField = useRef<{ focus: () => void }>(null);
  // No record to edit means a new payment. The treatment is hidden but still submitted, because it
  // is among the initial values.
  const { formContent, wrapperProps } = useTransactionPaidByPatientRecordFormContent({
    recordToEdit: null,
    patientId,
    organizationId,
    close: onClose,
    initialFocusRef: firstField,
    initialValues: { treatment_id: treatmentId, currency },
    readOnlyFields: { treatment_id: 'hidden' },
  });
  // Empty parts are filtered out before joining, so a missing name or service leaves no stray
  // separator in the subtitle.
  return (
    <FormLayer
      title="إضافة دفعة مالية"
      about={[usePatientName(patientId), service].filter(Boolean).join(DOT)}
      testID="treatment-payment-form"
      isOpen={isOpen}
      onClose={onClose}
      initialFocusRef={firstField}
      finalFocusRef={finalFocusRef}
      wrapperProps={wrapperProps}
      footer={<Footer />}
    >
      {formContent}
    </FormLayer>
  );
}
