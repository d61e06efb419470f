/*
 * Turns the type of a calendar item into a 12 by 12 mark, or into nothing for an item that has no
 * type or one not listed.
 */
import Ban from 'lucide-react-native/icons/ban';
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import SquareCheck from 'lucide-react-native/icons/square-check';
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { GoogleCalendarLogo } from '#/components/icons/GoogleCalendarLogo';
import type { CalendarItemMeta } from './calendarItem';

type Props = { type: CalendarItemMeta['type']; color: string };

/**
 * One element serves both cases below, as React elements are immutable. It takes no colour, so it
 * looks the same on every block.
 */
const logo = <GoogleCalendarLogo width={12} height={12} />;

/** The icon for the type of a calendar item. Appointments have none. */
export const EventTypeIcon = ({ type, color }: Props) => {
  switch (type) {
    case 'task':
      return <Icon as={SquareCheck} color={color} width={12} height={12} />;
    case 'member-blocked':
      return <Icon as={Ban} color={color} width={12} height={12} />;
    case 'calendar-event-local':
      return <Icon as={CalendarDays} color={color} width={12} height={12} />;
    case 'calendar-event-remote':
      return logo;
    // The event exists in both calendars, so both marks stand side by side.
    case 'calendar-event-hybrid':
      return (
        <View className="flex-row gap-0.5">
          <Icon as={CalendarDays} color={color} width={12} height={12} />
          {logo}
        </View>
      );
    default:
      return null;
  }
};
