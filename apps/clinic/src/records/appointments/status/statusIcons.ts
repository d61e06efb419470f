/*
 * Gives each appointment status its icon; because the record is keyed by `AppointmentStatus`, a
 * status added to that type without an icon here fails the type check.
 */
import CalendarClock from 'lucide-react-native/icons/calendar-clock';
import CalendarX from 'lucide-react-native/icons/calendar-x';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import Hourglass from 'lucide-react-native/icons/hourglass';
import UserX from 'lucide-react-native/icons/user-x';
import type { IconComponent } from '../../../components/Icon';
import type { AppointmentStatus } from '../appointmentStatus';

export const STATUS_ICON: Readonly<Record<AppointmentStatus, IconComponent>> = {
  scheduled: CalendarClock,
  checked_in: Hourglass,
  completed: CircleCheck,
  no_show: UserX,
  cancelled: CalendarX,
};
