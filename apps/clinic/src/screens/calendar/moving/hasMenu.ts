import { type CalendarItemMeta, isAppointment } from '../../../records/appointments/block/calendarItem';
import { taskGatesOf } from '../state/calendarRights';

/** Whether something can be done with an item where it lies. */
export const hasMenu = (meta: CalendarItemMeta) => {
  if (meta.type !== 'task') return isAppointment(meta);
  const { canEdit, canDelete } = taskGatesOf(meta.assigned_organization_member_id);
  return canEdit || canDelete;
};
