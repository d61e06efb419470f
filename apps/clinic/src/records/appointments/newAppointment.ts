import CalendarPlus from 'lucide-react-native/icons/calendar-plus';
import { ADD_APPOINTMENTS } from './appointmentAbilities';

/** How booking is offered among what can be done with a patient or a treatment. */
export const NEW_APPOINTMENT = { label: 'موعد جديد', icon: CalendarPlus, ability: ADD_APPOINTMENTS };
