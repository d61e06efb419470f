import Check from 'lucide-react-native/icons/check';
import Clock from 'lucide-react-native/icons/clock-alert';
import UserCheck from 'lucide-react-native/icons/user-check';
import type { IconComponent } from '#/components/Icon';
import { APPOINTMENT_STATUS_LOOKS } from '../appointmentStatusLooks';
import type { VisitState } from './visitState';

type Look = {
  icon: IconComponent;
  color: string;
  /** An outline, by which the states differ even without colours where a block has no room for the icon. */
  frame?: string;
};

/** How blocks show what became of an appointment. A cancelled one is faded, striped and struck through instead. */
export const VISIT_STATE_LOOKS: Readonly<Record<VisitState, Look>> = {
  waiting: {
    icon: APPOINTMENT_STATUS_LOOKS.checked_in.icon,
    color: 'text-warning-700',
    frame: 'outline-2 -outline-offset-2 outline-warning-600',
  },
  late: {
    icon: Clock,
    color: 'text-error-700',
    frame: 'outline-2 -outline-offset-2 outline-dashed outline-error-600',
  },
  came: { icon: UserCheck, color: 'text-typography-600' },
  completed: { icon: Check, color: 'text-success-600' },
  missed: {
    icon: APPOINTMENT_STATUS_LOOKS.no_show.icon,
    color: 'text-error-700',
  },
};
