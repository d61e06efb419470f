/*
 * Shows a form layer in which a patient's credit is applied to unpaid treatments. The body
 * receives a ref, and on submit `settle` takes the allocations from it rather than from form
 * values. It then looks up the current member, writes the settlement, reports it to tracking and
 * closes the layer. When there is nothing to write or a step throws, it returns a message under
 * `FORM_ERROR` and the layer stays open.
 */
import { useRef } from 'react';
import { FORM_ERROR } from '#/components/forms/fieldKit/EnhancedForm';
import { Footer, FormLayer } from '#/components/forms/fieldKit/FormLayer';
import type { FocusRef } from '#/components/layers/Modal.types';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import { getCurrentMemberId } from '#/library/user/queries';
import { useNullableUser } from '#/library/user/userContext';
import { usePatientName } from '#/records/patients/usePatientName';
import { type AllocationsRef, CreditSettlementBody } from './CreditSettlementBody';
import { submitCreditSettlement } from './submitCreditSettlement';

type Props = {
  organizationId: string;
  patientProfileId: string;
  isOpen: boolean;
  onOpen?: () => void;
  onClose: () => void;
  initialFocusRef?: FocusRef;
  finalFocusRef?: FocusRef;
};

const logger = createLogger('CreditSettlementLayer');
/**
 * The form has no values of its own. One constant gives it the same object on every render.
 */
const NOTHING_ENTERED = {};

/** Pays what a patient owes from their credit. */
export function CreditSettlementLayer({ organizationId, patientProfileId, ...layer }: Props) {
  // A change of the ref causes no render, so `settle` reads it at the moment of saving.
  const allocationsRef: AllocationsRef = useRef([]);
  const { db } = useSystem();
  const { userId } = useNullableUser();
  const { trackEvent } = useTracking();

  const settle = async () => {
    const allocations = allocationsRef.current;
    // Null and empty differ: null means that the treatments are still being read, an empty list
    // that no treatment can be paid.
    if (!allocations) return { [FORM_ERROR]: 'لم تكتمل قراءة المعالجات بعد. يمكن إعادة المحاولة بعد لحظة.' };
    if (allocations.length === 0) {
      return { [FORM_ERROR]: 'لا توجد معالجات قابلة للتسوية ضمن رصيد المريض الحالي.' };
    }
    try {
      // Inside the `try`, so that a failed lookup of the member also ends as a message in the
      // form.
      const createdByMemberId = await getCurrentMemberId(db, { userId: userId ?? '', organizationId });
      await submitCreditSettlement(db, { allocations, patientId: patientProfileId, createdByMemberId });
      // One treatment may have several allocations, for example 50 USD and 5 EUR for the same
      // crown. The set counts it once.
      trackEvent('transaction:credit_settled', {
        patientId: patientProfileId,
        treatmentCount: new Set(allocations.map(({ treatmentId }) => treatmentId)).size,
      });
      // Reached only after the settlement was written, so a refused one leaves the layer open with
      // its reason.
      layer.onClose();
      return undefined;
    } catch (error) {
      logger.error('Credit was not settled', error);
      return { [FORM_ERROR]: explainFailure(error, 'تعذّرت تسوية الرصيد') };
    }
  };

  return (
    <FormLayer
      title="تسوية الرصيد"
      about={usePatientName(patientProfileId)}
      testID="credit-settlement"
      useScrollView={false}
      {...layer}
      wrapperProps={{ initialValues: NOTHING_ENTERED, onSubmit: settle }}
      footer={<Footer />}
    >
      <CreditSettlementBody {...{ organizationId, patientProfileId, allocationsRef }} />
    </FormLayer>
  );
}
