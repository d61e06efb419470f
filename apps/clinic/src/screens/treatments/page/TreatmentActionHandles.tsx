/*
 * Holds the open state of the forms of one treatment's page and shares it through a context.
 * Buttons anywhere below the provider open a layer, and the component that renders the forms reads
 * the same handles to show them. Payment and deletion are functions instead of bare layers,
 * because each may have to ask or decide something first.
 */
import { createContext, type ReactNode, useCallback, useContext, useMemo, useState } from 'react';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import type { LabWorkRow } from '#/records/labs/labWorkQueries';
import { useConvertTreatmentOverpayment } from '#/records/payments/overpayment/useConvertTreatmentOverpayment';
import { useDeleteTreatment } from '#/records/payments/overpayment/useDeleteTreatment';
import { useCreditGuardedPayment } from '#/records/payments/PatientQuickPaymentProvider';
import { useTreatmentLabel } from '#/records/treatments/useTreatmentLabel';
import type { PageTreatment } from './pageTreatment';
import { useTreatmentBill } from './useTreatmentBill';

type Layer = ReturnType<typeof useLazyLayer>;
export type TreatmentActionHandles = {
  edit: Layer;
  /** The form of lab work; `open` begins a new item. */
  labWork: Layer;
  /**
   * Opens the form for an existing row, whereas `labWork.open` starts an empty one.
   */
  editLabWork: (row: LabWorkRow) => void;
  /** What `labWork` is open for; null for a new one. */
  editedLabWork: LabWorkRow | null;
  appointment: Layer;
  /**
   * For rendering the form; buttons should call `startPayment`, since opening this layer directly
   * skips the credit check and the handling of an overpaid bill.
   */
  payment: Layer;
  /** Takes money for the treatment; where too much was paid already, offers to make that the patient's credit. */
  startPayment: () => void;
  requestDelete: () => void;
};

/**
 * Null means that there is no provider above, which `useTreatmentActionHandles` turns into an
 * error.
 */
const HandlesContext = createContext<TreatmentActionHandles | null>(null);

type Props = { treatment: PageTreatment; onDeleted: () => void; children: ReactNode };

/** Shares the layers that the actions of a treatment's page open, so that any part of the page can open them. */
export function TreatmentActionHandlesProvider({ treatment, onDeleted, children }: Props) {
  const edit = useLazyLayer();
  const labWork = useLazyLayer();
  const [editedLabWork, setEditedLabWork] = useState<LabWorkRow | null>(null);
  const { open } = labWork;
  const editLabWork = useCallback(
    (row: LabWorkRow | null) => {
      // The row is set together with opening, so the form never opens with the row of an earlier
      // edit.
      setEditedLabWork(row);
      open();
    },
    [open],
  );
  // Passing null clears the last edited row; otherwise "new" would open that row again.
  const addLabWork = useCallback(() => editLabWork(null), [editLabWork]);

  const appointment = useLazyLayer();
  const payment = useLazyLayer();
  const { state } = useTreatmentBill(treatment);
  // The guard stands between the button and the layer, and gets `payment.open` to call when the
  // payment may go on.
  const openPayment = useCreditGuardedPayment(payment.open);
  const { requestConvertOverpayment } = useConvertTreatmentOverpayment();
  const deleteTreatment = useDeleteTreatment(onDeleted);
  const labelOf = useTreatmentLabel();
  const { id, isOwn: isOwnTreatment, patient_profile_id, treatment_type_name, tooth_ids } = treatment;
  const { startPayment, requestDelete } = useMemo(() => {
    // What both requests need to name the treatment and find its patient.
    const named = {
      treatmentId: id,
      treatmentLabel: labelOf(treatment_type_name, tooth_ids),
      patientProfileId: patient_profile_id ?? '',
    };
    return {
      // Only the state `overpaid` leads to the conversion. Any other one, and a bill whose state
      // isn't known yet, opens the payment form.
      startPayment: () => (state?.state === 'overpaid' ? void requestConvertOverpayment(named) : openPayment()),
      requestDelete: () => void deleteTreatment({ ...named, isOwnTreatment }),
    };
  }, [
    id,
    isOwnTreatment,
    patient_profile_id,
    treatment_type_name,
    tooth_ids,
    labelOf,
    state?.state,
    requestConvertOverpayment,
    openPayment,
    deleteTreatment,
  ]);

  // `labWork` keeps its state and `close`, but its `open` is replaced by `addLabWork`, so that
  // callers who know only the layer still begin a new item.
  const handles = {
    edit,
    labWork: { ...labWork, open: addLabWork },
    editLabWork,
    editedLabWork,
    appointment,
    payment,
    startPayment,
    requestDelete,
  };
  return <HandlesContext.Provider value={handles}>{children}</HandlesContext.Provider>;
}

export const useTreatmentActionHandles = (): TreatmentActionHandles => {
  const handles = useContext(HandlesContext);
  if (!handles) throw new Error('useTreatmentActionHandles must be used within TreatmentActionHandlesProvider');
  return handles;
};
