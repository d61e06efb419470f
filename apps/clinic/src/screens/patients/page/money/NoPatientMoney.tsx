import Banknote from 'lucide-react-native/icons/banknote';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import type { PatientMoney } from '#/records/ledger/patientPage/usePatientMoney';

const noMoneyIcon = stateIcon(Banknote);

const textsFor = ({ readsOwn, readsOthers }: PatientMoney) => {
  if (readsOthers) {
    return { title: 'لا معاملات مالية لهذا المريض', subtitle: 'تظهر هنا تكاليف معالجاته وما دفعه منها.' };
  }
  if (readsOwn) {
    return { title: 'لا مبالغ على معالجاتك', subtitle: 'تظهر هنا تكاليف معالجاتك لهذا المريض وما دفعه منها.' };
  }
  return {
    title: 'لا مبالغ لعرضها',
    subtitle: 'دفعات المرضى ليست ضمن صلاحياتك. يمكن للمالك منحها عند الحاجة.',
  };
};

/** Stands for the money of a patient who has none yet, or of whom the member may not know it. */
export const NoPatientMoney = ({ money }: { money: PatientMoney }) => (
  <NonIdealState variant="compact" icon={noMoneyIcon} {...textsFor(money)} />
);
