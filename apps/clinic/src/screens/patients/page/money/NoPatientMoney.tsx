import Banknote from 'lucide-react-native/icons/banknote';
import BanknoteX from 'lucide-react-native/icons/banknote-x';
import Plus from 'lucide-react-native/icons/plus';
import { View } from 'react-native';
import { FirstSyncState } from '../../../../components/lists/FirstSyncState';
import { NothingFound } from '../../../../components/lists/NoRows';
import { NonIdealState, stateIcon } from '../../../../components/NonIdealState';
import { useCan } from '../../../../library/permissions/useCan';
import { ADD_PAYMENTS, TAKE_PAYMENT_LABEL } from '../../../../records/payments/takePayment';
import type { PatientMoney } from './usePatientMoney';

const noMoneyIcon = stateIcon(Banknote);
const nothingFoundIcon = stateIcon(BanknoteX);

type Props = { money: PatientMoney; onTakePayment: () => void };

/** Stands for the money of a patient who has none yet, or of whom the member may not know it. */
export const NoPatientMoney = (props: Props) => (
  <View className="items-center px-6 py-8">
    <Content {...props} />
  </View>
);

function Content({ money: { isSynced, filters, clearFilters, readsOwn, readsOthers }, onTakePayment }: Props) {
  const canPay = useCan(ADD_PAYMENTS).ok;
  // Nobody pays yet: what is paid already would be asked for again.
  if (!isSynced) return <FirstSyncState variant="compact" name="المعاملات المالية" />;
  if (!readsOwn && !readsOthers) {
    return (
      <NonIdealState
        variant="compact"
        icon={noMoneyIcon}
        title="لا مبالغ لعرضها"
        subtitle="دفعات المرضى ليست ضمن صلاحياتك. تواصل مع المالك إن احتجت إليها."
      />
    );
  }
  if (filters) {
    return (
      <NothingFound
        variant="compact"
        icon={nothingFoundIcon}
        onClearFilters={clearFilters}
        clearTestID="patient-balance-clear-filters"
      />
    );
  }
  if (!readsOthers) {
    return (
      <NonIdealState
        variant="compact"
        icon={noMoneyIcon}
        title="لا مبالغ على معالجاتك"
        subtitle="تظهر هنا تكاليف معالجاتك لهذا المريض وما دفعه منها."
      />
    );
  }
  return (
    <NonIdealState
      variant="compact"
      icon={noMoneyIcon}
      title="لا معاملات مالية لهذا المريض"
      subtitle="تظهر هنا تكاليف معالجاته وما دفعه منها."
      action={
        canPay
          ? { label: TAKE_PAYMENT_LABEL, icon: Plus, onPress: onTakePayment, testID: 'take-payment-button' }
          : undefined
      }
    />
  );
}
