import CalendarPlus from 'lucide-react-native/icons/calendar-plus';
import Plus from 'lucide-react-native/icons/plus';
import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { useReadsOnlyOwn } from '#/records/team/OnlyOwnNote';

const icon = stateIcon(CalendarPlus);

type Props = {
  isOfTreatment: boolean;
  /** Whether the first sync is complete, and the list was read after it. */
  isComplete: boolean;
  /** Left out for members who may not add an appointment. */
  onAdd?: () => void;
};

/** Replaces a patient's list of appointments while it is empty: there are none, or they are still being downloaded. */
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
