import { View } from 'react-native';
import { ResponsiveHorizontalScrollView } from '#/components/pills/ResponsiveHorizontalScrollView';
import { useIsPainted } from '#/components/useIsPainted';
import { useIsMobile } from '#/components/viewport';
import { BookOnCalendarSegment } from '#/records/appointments/patientAppointments/BookOnCalendarSegment';
import { PatientActionButton } from '#/records/patients/actions/PatientActionButton';
import type { PatientAction } from '#/records/patients/actions/usePatientActions';
import { mergeClasses } from '#/utils/mergeClasses';

/** Archiving and its undoing are one button, which keeps the focus of whoever presses it. */
const keyOf = ({ id, type }: PatientAction) => (type === 'unarchive' ? 'archive' : id);

type Props = {
  actions: readonly PatientAction[];
  /** Books there; absent beside the calendar. */
  calendarAction?: PatientAction;
};

/**
 * What can be done with the patient. On a phone it stays one line, however many words there are. Whoever opens the page
 * reads first: the buttons come once it has been painted, into a place that is kept for them.
 */
export function PatientActionRow({ actions, calendarAction }: Props) {
  const isMobile = useIsMobile();
  const isPainted = useIsPainted();
  const buttons =
    isPainted &&
    actions.map((action) => (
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
      <View
        className={mergeClasses(
          'min-h-14 max-w-full flex-row flex-wrap content-center items-center gap-2 px-edge',
          !isPainted && 'w-[30rem]',
        )}
      >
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
