/*
 * Shows how many treatments are selected, and offers to cancel the selection or to discount it. On
 * each render the first obstacle found becomes the reason, which both disables the discount button
 * and is shown under the count. The toolbar keeps no selection itself: the rows come from its
 * parent, and both buttons only call back to it.
 */
import BadgePercent from 'lucide-react-native/icons/badge-percent';
import X from 'lucide-react-native/icons/x';
import { type Ref, useEffect, useRef } from 'react';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { PatientTabToolbar } from '#/records/patients/PatientTabToolbar';
import type { PatientTreatmentRow } from '#/records/treatments/list/patientTreatmentRow';
import { useCanEditTreatmentFinancials } from '#/records/treatments/treatmentAbilities';

type Props = {
  setSelectMode: (isSelecting: boolean) => void;
  selectedTreatments: readonly PatientTreatmentRow[];
  onDiscount: () => void;
  /** Gets the focus back from the discount's form. */
  discountRef: Ref<View>;
};

/**
 * An amount of 0 counts as no price, just as null does.
 */
const isPriced = ({ amount }: PatientTreatmentRow) => Boolean(amount);

/** Replaces the toolbar while treatments are selected for a discount. */
export function SelectModeToolbar({ setSelectMode, selectedTreatments, onDiscount, discountRef }: Props) {
  const { sayNumber } = useNumberFormat();
  const canEditFinancials = useCanEditTreatmentFinancials();
  const priced = selectedTreatments.filter(isPriced);
  // The order of the checks decides which reason is shown when several apply: an empty selection
  // has no price either, but is told to select treatments first.
  const obstacle = () => {
    if (selectedTreatments.length === 0) return 'يجب اختيار المعالجات أولًا لتخفيض مبالغها';
    // Takes the doctors of all selected treatments, even of those without a price, so one such row
    // can be what refuses the discount.
    const doctorIds = selectedTreatments.map(({ assigned_organization_member_id: id }) => id);
    if (!canEditFinancials(...doctorIds)) return 'ليس لديك صلاحية تعديل مبالغ كل المعالجات المختارة';
    if (priced.length === 0) return 'لا مبالغ للمعالجات المختارة';
    // Looks at priced rows only: 280 USD beside a row with neither amount nor currency gives one
    // currency and passes, while 280 USD beside 75,000 SYP gives two and is refused.
    if (new Set(priced.map(({ currency }) => currency)).size > 1) {
      return 'مبالغ المعالجات المختارة بعملات مختلفة: طبّق الخصم على كل عملة على حدة';
    }
    return undefined;
  };
  const reason = obstacle();
  const cancel = useRef<View>(null);
  // Takes the focus, which was in the menu that led here. Deferred: the closing menu moves the focus after this effect.
  useEffect(() => {
    const timer = setTimeout(() => cancel.current?.focus());
    // If the toolbar goes away before the timer fires, no late focus call follows.
    return () => clearTimeout(timer);
  }, []);
  return (
    <PatientTabToolbar className="flex-nowrap">
      <Button
        ref={cancel}
        variant="outline"
        action="secondary"
        size="sm"
        onPress={() => setSelectMode(false)}
        testID="cancel-selection"
      >
        <ButtonIcon as={X} />
        <ButtonText className="sr-only">إلغاء التحديد</ButtonText>
      </Button>
      <View className="min-w-0 flex-1">
        <Text
          aria-live="polite"
          className="font-medium text-sm"
        >{`المختارة: ${sayNumber(selectedTreatments.length)}`}</Text>
        {reason && <Text className="text-typography-500 text-xs">{reason}</Text>}
      </View>
      <Button
        ref={discountRef}
        size="sm"
        isDisabled={reason !== undefined}
        onPress={onDiscount}
        testID="apply-discount"
      >
        <ButtonIcon as={BadgePercent} />
        <ButtonText>تطبيق خصم</ButtonText>
      </Button>
    </PatientTabToolbar>
  );
}
