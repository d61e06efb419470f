import { useValue } from '@legendapp/state/react';
import Plus from 'lucide-react-native/icons/plus';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { RowNameContext } from '#/components/rowName';
import { Text } from '#/components/Text';
import { useShortDate } from '#/library/locale/useShortDate';
import { openAppointmentForm } from '../state/calendarForms';
import { calendarRights$ } from '../state/calendarRights';
import { type AgendaHeader, hourAfter } from './agendaRows';

type Props = {
  item: AgendaHeader;
  /** Whether this is the copy that sticks to the top of the list. The keyboard uses the button in the list itself. */
  isPinned?: boolean;
};

/** The heading of a day's appointments, with a button that books another one. */
export function AgendaDayHeaderRow({ item, isPinned }: Props) {
  const shortDate = useShortDate();
  const day = shortDate(item.dayStart, { withWeekday: true });
  const canAdd = useValue(calendarRights$.canAddAppointments);
  return (
    <View
      pointerEvents="box-none"
      className="h-11 flex-row items-center justify-between gap-3 bg-background-100 px-edge"
    >
      <View pointerEvents="none" className="min-w-0 shrink">
        <Text role="heading" numberOfLines={1} className="font-medium text-sm text-typography-700">
          {day}
        </Text>
      </View>
      {canAdd && (
        <RowNameContext value={day}>
          <Button
            size="xs"
            variant="outline"
            className="bg-background-0"
            tabIndex={isPinned ? -1 : 0}
            onPress={() => openAppointmentForm(hourAfter(item))}
            testID={`agenda-add-${item.date}`}
          >
            <ButtonIcon as={Plus} />
            <ButtonText>إضافة موعد</ButtonText>
          </Button>
        </RowNameContext>
      )}
    </View>
  );
}
