import CalendarPlus from 'lucide-react-native/icons/calendar-plus';
import Plus from 'lucide-react-native/icons/plus';
import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useReadsOnlyOwn } from '#/records/team/OnlyOwnNote';

const icon = stateIcon(CalendarPlus);

type Props = {
  isOfTreatment: boolean;
  /** The device has all that the clinic has, and has read it. */
  isComplete: boolean;
  /** Left out for whoever may not add one. */
  onAdd?: () => void;
};

/** Stands for the appointments of a patient who has none, or whose appointments are still to come. */
export function NoAppointments({ isOfTreatment, isComplete, onAdd }: Props) {
  const readsOnlyOwn = useReadsOnlyOwn('appointments');
  const whose = isOfTreatment
    ? { all: 'لهذه المعالجة', own: 'لك في هذه المعالجة' }
    : { all: 'لهذا المريض', own: 'لك مع هذا المريض' };
  const action = onAdd && {
    label: 'إضافة موعد',
    icon: Plus,
    onPress: onAdd,
    testID: 'add-first-appointment',
  };
  return (
    <View className="items-center px-6 py-8">
      {isComplete ? (
        <NonIdealState
          variant="compact"
          icon={icon}
          title={`لا مواعيد ${readsOnlyOwn ? whose.own : whose.all}`}
          subtitle={
            readsOnlyOwn
              ? 'مواعيد الزملاء، إن وُجدت، لا تظهر لك.'
              : onAdd && 'يظهر الموعد الأول بعد حجزه هنا وفي تقويم العيادة.'
          }
          action={action}
        />
      ) : (
        <FirstSyncState variant="compact" name="المواعيد" action={action} />
      )}
    </View>
  );
}
