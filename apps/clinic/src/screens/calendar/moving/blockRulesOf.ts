import type { BlockRules } from '#/components/calendar/weekView.types';
import { isArchivedPatientAppointment } from '#/records/appointments/appointmentAbilities';
import { type CalendarItemMeta, isAppointment, isExternalEvent } from '#/records/appointments/block/calendarItem';
import { taskGatesOf } from '../state/calendarRights';

// Constants, since the rules are computed for hundreds of blocks.
const FREE: BlockRules = {};
const MOVABLE: BlockRules = { isResizable: false };
/** Can't be moved, but still opens. */
const FIXED: BlockRules = { isMovable: false, isResizable: false };
const CLOSED: BlockRules = { isReadOnly: true };

type MemberId = string | null | undefined;

/** The rules for dragging an item. `canEdit` tells whether the viewer may edit a member's appointments. */
export const blockRulesOf = (meta: CalendarItemMeta, canEdit: (memberId: MemberId) => boolean): BlockRules => {
  if (isExternalEvent(meta)) return FIXED;
  if (meta.type === 'task') return taskGatesOf(meta.assigned_organization_member_id).canEdit ? MOVABLE : FIXED;
  if (isAppointment(meta) && isArchivedPatientAppointment(meta)) return FIXED;
  if (canEdit(meta.assigned_organization_member_id)) return FREE;
  // Users who see a visit may also open it to read its details.
  return isAppointment(meta) ? FIXED : CLOSED;
};
