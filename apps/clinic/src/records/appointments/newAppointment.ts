import CalendarPlus from 'lucide-react-native/icons/calendar-plus';
import { ADD_APPOINTMENTS } from './appointmentAbilities';

/** The action that books an appointment, as the menus of patients and treatments offer it. */
export const NEW_APPOINTMENT = { label: 'موعد جديد', icon: CalendarPlus, ability: ADD_APPOINTMENTS };
