import { View } from 'react-native';
import { ResponsiveHorizontalScrollView } from '#/components/pills/ResponsiveHorizontalScrollView';
import { useIsMobile } from '#/components/viewport';
import { BookOnCalendarSegment } from '#/records/appointments/patientAppointments/BookOnCalendarSegment';
import { PatientActionButton } from '#/records/patients/actions/PatientActionButton';
import type { PatientAction } from '#/records/patients/actions/usePatientActions';

/** Archiving and unarchiving share a key: the pressed button keeps its focus while it turns into the other. */
const keyOf = ({ id, type }: PatientAction) => (type === 'unarchive' ? 'archive' : id);

type Props = {
  actions: readonly PatientAction[];
  /** Books in the calendar; absent beside it. */
  calendarAction?: PatientAction;
};

/** The actions of a patient's page, on phones in one line that scrolls sideways. */
export function PatientActionRow({ actions, calendarAction }: Props) {
  const isMobile = useIsMobile();
  const buttons = actions.map((action) => (
    <PatientActionButton
      key={keyOf(action)}
      action={action}
      hasWords={!isMobile || (action.type !== 'edit' && action.type !== 'archive')}
    >
      {action.type === 'schedule' && calendarAction && (
        <BookOnCalendarSegment action="secondary" onPress={calendarAction.onPress} />
      )}
    </PatientActionButton>
  ));
  if (!isMobile) {
    return (
      <View className="min-h-14 max-w-full flex-row flex-wrap content-center items-center gap-2 px-edge py-2">
        {buttons}
      </View>
    );
  }
  return (
    <ResponsiveHorizontalScrollView mode="scroll" className="min-h-11 gap-1.5 px-edge py-1">
      {buttons}
    </ResponsiveHorizontalScrollView>
  );
}
