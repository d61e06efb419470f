import CalendarClock from 'lucide-react-native/icons/calendar-clock';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { NotificationDot } from '#/components/NotificationDot';
import { useScheduleSubjects } from '../week/useScheduleSubjects';

type Props = {
  /** Whether the clinic has no hours yet. */
  isUnset: boolean;
  onPress: () => void;
};

/** Opens the editor for working hours. Shown to members who may change some of them. */
export function OrganizationScheduleOptionsButton({ isUnset, onPress }: Props) {
  const canEditAnything = useScheduleSubjects().some(({ canEdit }) => canEdit);
  if (!canEditAnything) return null;
  return (
    <Button variant="link" action="secondary" className="px-0" onPress={onPress} testID="calendar-schedule">
      <NotificationDot show={isUnset} testID="schedule-unset-dot">
        <ButtonIcon as={CalendarClock} />
      </NotificationDot>
      <ButtonText>تعديل جدول العمل</ButtonText>
    </Button>
  );
}
