import Ban from 'lucide-react-native/icons/ban';
import CalendarPlus from 'lucide-react-native/icons/calendar-plus';
import ListTodo from 'lucide-react-native/icons/list-todo';
import type { IconComponent } from '#/components/Icon';
import { BLOCKED_BLOCK_LABEL } from '#/records/appointments/block/calendarItem';
import type { CalendarRights } from '../state/calendarRights';

type Kind = {
  key: 'appointment' | 'task' | 'blocked';
  label: string;
  icon: IconComponent;
  needs: keyof CalendarRights;
};
export type CreationKind = Kind['key'];

const KINDS: readonly Kind[] = [
  { key: 'appointment', label: 'موعد جديد', icon: CalendarPlus, needs: 'canAddAppointments' },
  { key: 'task', label: 'مهمة جديدة', icon: ListTodo, needs: 'canAddTasks' },
  { key: 'blocked', label: BLOCKED_BLOCK_LABEL, icon: Ban, needs: 'canAddBlockedTimes' },
];

/** The kinds of items that the viewer may create. */
export const creationKindsOf = (rights: CalendarRights) => KINDS.filter(({ needs }) => rights[needs]);

/** Whether the viewer may create it for colleagues, too. Otherwise it is always their own. */
export const isForColleagues = (kind: CreationKind, { canBlockOthers, tasks }: CalendarRights): boolean =>
  kind === 'task' ? tasks?.canAddNonOwn === true : canBlockOthers;
