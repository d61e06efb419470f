/*
 * Builds the payment, deletion and credit actions for the rows of a patient's treatments. Deletion
 * and conversion are handed on to their own hooks, while a payment first goes through the credit
 * settlement prompt and then opens a layer here. The treatment being paid is kept in state beside
 * that layer, and both are returned together as payment.
 */
import { hasPositiveAmount } from '@quorvelane/domain/transactionKinds';
import Banknote from 'lucide-react-native/icons/banknote';
import Trash2 from 'lucide-react-native/icons/trash-2';
import { useMemo, useState } from 'react';
import type { MenuAction } from '#/components/layers/ActionsMenu';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { useConvertTreatmentOverpayment } from '#/records/payments/overpayment/useConvertTreatmentOverpayment';
import { useDeleteTreatment } from '#/records/payments/overpayment/useDeleteTreatment';
import { usePatientQuickPayment } from '#/records/payments/PatientQuickPaymentProvider';
import { TAKE_PAYMENT_LABEL } from '#/records/payments/takePayment';
import type { PatientTreatmentRow } from '#/records/treatments/list/patientTreatmentRow';
import { useIsOwnDoctor } from '#/records/treatments/treatmentAbilities';
import { useTreatmentLabel } from '#/records/treatments/useTreatmentLabel';
import type { useTreatmentRowRights } from './useTreatmentRowRights';

/**
 * The actions on a patient's treatments that concern money: taking a payment, turning an overpayment into credit, and
 * deleting a treatment with its payments.
 */
export const useTreatmentMoney = (
  patientId: string,
  { canPay, canDelete }: ReturnType<typeof useTreatmentRowRights>,
) => {
  const isOwn = useIsOwnDoctor();
  const labelOf = useTreatmentLabel();
  const { promptCreditSettlementThen } = usePatientQuickPayment();
  const { canConvertOverpayment, requestConvertOverpayment } = useConvertTreatmentOverpayment();
  const deleteTreatment = useDeleteTreatment();
  const layer = useLazyLayer();
  // Taken out of the layer so that the memo below depends on this function and not on the whole
  // object.
  const { open } = layer;
  // Undefined until a payment is first started.
  const [paid, setPaid] = useState<PatientTreatmentRow>();

  // Memoized because useTreatmentMenu lists paymentOf and deletionOf among its dependencies: new
  // functions on each render would give it a new menu function each time.
  const menus = useMemo(() => {
    // What deletion and conversion both need to know about a treatment, with a label made from its
    // type and teeth.
    const named = ({ id, treatment_type_name, tooth_ids }: PatientTreatmentRow) => ({
      treatmentId: id,
      treatmentLabel: labelOf(treatment_type_name, tooth_ids),
      patientProfileId: patientId,
    });
    // Nothing changes until the prompt runs the callback; if it never does, the layer stays shut
    // and the former treatment stays in place.
    const pay = (treatment: PatientTreatmentRow) =>
      promptCreditSettlementThen(() => {
        setPaid(treatment);
        open();
      });
    return {
      /** Empty where nothing is left to pay, or where the member may not know that. */
      paymentOf: (treatment: PatientTreatmentRow): MenuAction[] =>
        hasPositiveAmount(treatment.remaining_amount ?? 0) && canPay(treatment.assigned_organization_member_id)
          ? [{ id: 'payment', label: TAKE_PAYMENT_LABEL, icon: Banknote, onPress: () => pay(treatment) }]
          : [],
      deletionOf: (treatment: PatientTreatmentRow): MenuAction[] => {
        const { assigned_organization_member_id: doctorId } = treatment;
        // Whether the treatment is the member's own is worked out on the press and passed along
        // with the deletion.
        const remove = () => void deleteTreatment({ ...named(treatment), isOwnTreatment: isOwn(doctorId) });
        return canDelete(doctorId)
          ? [{ id: 'delete', label: 'حذف المعالجة', icon: Trash2, isDestructive: true, onPress: remove }]
          : [];
      },
      convertOverpayment: canConvertOverpayment
        ? (treatment: PatientTreatmentRow) => void requestConvertOverpayment(named(treatment))
        : undefined,
    };
  }, [
    patientId,
    isOwn,
    labelOf,
    promptCreditSettlementThen,
    canConvertOverpayment,
    requestConvertOverpayment,
    deleteTreatment,
    open,
    canPay,
    canDelete,
  ]);
  // The chosen treatment is added outside the memo, so starting a payment does not rebuild the
  // menu functions.
  return { ...menus, payment: { ...layer, treatment: paid } };
};
