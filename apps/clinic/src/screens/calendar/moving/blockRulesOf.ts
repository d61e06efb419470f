import type { BlockRules } from '#/components/calendar/weekView.types';
import { isArchivedPatientAppointment } from '#/records/appointments/appointmentAbilities';
import { type CalendarItemMeta, isAppointment, isExternalEvent } from '#/records/appointments/block/calendarItem';
import { taskGatesOf } from '../state/calendarRights';

// The same objects for all: hundreds of blocks are asked about.
const FREE: BlockRules = {};
const MOVABLE: BlockRules = { isResizable: false };
/** It still opens. */
const FIXED: BlockRules = { isMovable: false, isResizable: false };
const CLOSED: BlockRules = { isReadOnly: true };

type MemberId = string | null | undefined;

/** What the viewer may do with an item by hand; `canEdit` says whose appointments they may change. */
export const blockRulesOf = (meta: CalendarItemMeta, canEdit: (memberId: MemberId) => boolean): BlockRules => {
  if (isExternalEvent(meta)) return FIXED;
  if (meta.type === 'task') return taskGatesOf(meta.assigned_organization_member_id).canEdit ? MOVABLE : FIXED;
  if (isAppointment(meta) && isArchivedPatientAppointment(meta)) return FIXED;
  if (canEdit(meta.assigned_organization_member_id)) return FREE;
  // Whoever may see a visit may read what there is to say about it.
  return isAppointment(meta) ? FIXED : CLOSED;
};
