import CalendarClock from 'lucide-react-native/icons/calendar-clock';
import CalendarX from 'lucide-react-native/icons/calendar-x';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import Hourglass from 'lucide-react-native/icons/hourglass';
import UserX from 'lucide-react-native/icons/user-x';
import type { BadgeTone } from '#/components/Badge';
import type { IconComponent } from '#/components/Icon';
import { APPOINTMENT_STATUS_LABELS, type AppointmentStatus } from './appointmentStatus';

export type AppointmentStatusLook = {
  label: string;
  icon: IconComponent;
  /** The button in the appointment's form. */
  button: { box?: string; text?: string; icon?: string };
  /** The colour of the badge beside a name, as in search results. */
  tone?: BadgeTone;
};

/** How each status is shown, in every place that shows it. What blocks say of it is in `block/visitStateLooks.ts`. */
export const APPOINTMENT_STATUS_LOOKS = {
  scheduled: { label: APPOINTMENT_STATUS_LABELS.scheduled, icon: CalendarClock, button: {} },
  checked_in: {
    label: APPOINTMENT_STATUS_LABELS.checked_in,
    icon: Hourglass,
    button: { box: 'border-info-200 bg-info-100', text: 'text-info-800', icon: 'text-info-700' },
    tone: 'info',
  },
  completed: {
    label: APPOINTMENT_STATUS_LABELS.completed,
    icon: CircleCheck,
    button: { box: 'border-success-200 bg-success-100', text: 'text-success-800', icon: 'text-success-700' },
    tone: 'success',
  },
  no_show: {
    label: APPOINTMENT_STATUS_LABELS.no_show,
    icon: UserX,
    button: { box: 'border-error-200 bg-error-100', text: 'text-error-800', icon: 'text-error-700' },
    tone: 'error',
  },
  cancelled: {
    label: APPOINTMENT_STATUS_LABELS.cancelled,
    icon: CalendarX,
    button: { box: 'border-outline-200 bg-background-100', text: 'text-typography-500', icon: 'text-typography-500' },
    tone: 'neutral',
  },
} as const satisfies Readonly<Record<AppointmentStatus, AppointmentStatusLook>>;
