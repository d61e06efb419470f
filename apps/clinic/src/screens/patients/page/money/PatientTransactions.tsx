import Banknote from 'lucide-react-native/icons/banknote';
import Plus from 'lucide-react-native/icons/plus';
import { ButtonIcon, ButtonText } from '../../../../components/Button';
import { BottomSheetFab } from '../../../../components/floating/MultipleFab';
import { PageList } from '../../../../components/lists/PageList';
import { ProtectedButton } from '../../../../components/permissions/ProtectedButton';
import { useIsTouch } from '../../../../components/viewport';
import { useCan } from '../../../../library/permissions/useCan';
import { PatientTabToolbar } from '../../../../records/patients/PatientTabToolbar';
import { usePatientQuickPayment } from '../../../../records/payments/PatientQuickPaymentProvider';
import { ADD_PAYMENTS, TAKE_PAYMENT_FAB_CLASS, TAKE_PAYMENT_LABEL } from '../../../../records/payments/takePayment';
import { useSettleCreditLink } from '../../../../records/payments/useSettleCreditLink';
import { NoPatientMoney } from './NoPatientMoney';
import { PatientBalanceCards } from './PatientBalanceCards';
import { usePatientMoney } from './usePatientMoney';

const NO_ROWS: readonly never[] = [];

/** A patient's money: what is owed, what was paid, and the way to take more. */
export function PatientTransactions() {
  const isTouch = useIsTouch();
  const money = usePatientMoney();
  const { open } = usePatientQuickPayment();
  const canPay = useCan(ADD_PAYMENTS).ok;
  useSettleCreditLink();
  if (money.isLoading) return null;
  // Whoever has narrowed the amounts to none can still pay.
  const isPayable = !money.isEmpty || (money.isSynced && money.filters !== null);
  const header = isPayable && (
    <>
      {!money.isEmpty && <PatientBalanceCards money={money} />}
      {!isTouch && (
        <PatientTabToolbar>
          <ProtectedButton ability={ADD_PAYMENTS} size="sm" onPress={open} testID="take-payment-button">
            <ButtonIcon as={Plus} />
            <ButtonText>{TAKE_PAYMENT_LABEL}</ButtonText>
          </ProtectedButton>
        </PatientTabToolbar>
      )}
    </>
  );
  return (
    <>
      <PageList
        rows={NO_ROWS}
        keyOf={String}
        renderItem={() => null}
        ListHeaderComponent={header || undefined}
        ListEmptyComponent={money.isEmpty ? <NoPatientMoney money={money} onTakePayment={open} /> : undefined}
        placeKey={`patient-transactions:${money.patientId}`}
        testID="patient-transactions"
      />
      {isTouch && canPay && isPayable && (
        <BottomSheetFab
          icon={Banknote}
          label={TAKE_PAYMENT_LABEL}
          placement="bottom left"
          className={TAKE_PAYMENT_FAB_CLASS}
          onPress={open}
          testID="take-payment-button"
        />
      )}
    </>
  );
}
