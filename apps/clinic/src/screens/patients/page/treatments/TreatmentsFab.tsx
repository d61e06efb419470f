/*
 * Builds up to two floating buttons from what the member may do, and hands them to one
 * MultipleFab. Adding a treatment takes the main place and payment the second; without the right
 * to add, payment moves up to the main place. With neither right, nothing is rendered.
 */
import Banknote from 'lucide-react-native/icons/banknote';
import Plus from 'lucide-react-native/icons/plus';
import type { Ref } from 'react';
import type { View } from 'react-native';
import type { FabRegistration } from '#/components/floating/FabProvider';
import { MultipleFab } from '#/components/floating/MultipleFab';
import { useIsLeftOut } from '#/components/permissions/refusedOnce';
import { isForLackOfRight } from '#/library/permissions/pickPrimaryReason';
import { useCan } from '#/library/permissions/useCan';
import { usePatientQuickPayment } from '#/records/payments/PatientQuickPaymentProvider';
import { ADD_PAYMENTS, TAKE_PAYMENT_FAB_CLASS, TAKE_PAYMENT_LABEL } from '#/records/payments/takePayment';
import { ADD_TREATMENT_LABEL, ADD_TREATMENTS } from '#/records/treatments/treatmentAbilities';

type Props = {
  onAdd: () => void;
  /** Gets the focus back from the new treatment's form. */
  addRef: Ref<View>;
};

/** The floating buttons of touch screens, which add a treatment and take a payment, as far as the member may. */
export function TreatmentsFab({ onAdd, addRef }: Props) {
  const { ok: canAdd, reasons } = useCan(ADD_TREATMENTS);
  // Called on every render with the condition as its argument, as a hook must not be called
  // conditionally. A refusal for some other reason than a missing right doesn't count here.
  useIsLeftOut(!canAdd && isForLackOfRight(reasons));
  const { ok: canPay } = useCan(ADD_PAYMENTS);
  const { open: takePayment } = usePatientQuickPayment();
  const addFab: FabRegistration | undefined = canAdd
    ? {
        ref: addRef,
        icon: Plus,
        label: ADD_TREATMENT_LABEL,
        placement: 'bottom left',
        onPress: onAdd,
        testID: 'add-treatment-button',
      }
    : undefined;
  const payFab: FabRegistration | undefined = canPay
    ? {
        icon: Banknote,
        label: TAKE_PAYMENT_LABEL,
        hasWords: true,
        placement: 'bottom left',
        onPress: takePayment,
        testID: 'take-payment-button',
      }
    : undefined;
  // The extra class goes on a copy, and only when payment stands in the main place.
  const primary = addFab ?? (payFab && { ...payFab, className: TAKE_PAYMENT_FAB_CLASS });
  // Payment is passed as the second button only beside the add button; otherwise it would appear
  // twice, since it is already the main one.
  return primary && <MultipleFab primary={primary} secondary1={addFab && payFab} />;
}
