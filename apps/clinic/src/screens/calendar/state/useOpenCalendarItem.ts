/*
 * Opens the form or details that belong to a pressed calendar item and reports whether it did. The
 * kind of item in `meta.type` selects the layer, and the rights are checked at the moment of the
 * press. A false means that no form was touched.
 */
import { useCallback } from 'react';
import { type DayAxis, resolveSpanDates } from '../../../components/calendar/dayAxis';
import { useAbilityChecker } from '../../../library/permissions/abilityChecker';
import { viewerMemberId$ } from '../../../library/permissions/viewerMember';
import {
  appointmentEditAbilityFor,
  isArchivedPatientAppointment,
} from '../../../records/appointments/appointmentAbilities';
import type { CalendarItemSpan } from '../../../records/appointments/block/calendarItem';
import { taskMetaToRow } from '../../../records/tasks/taskMetaToRow';
import { openAppointmentForm, openBlockedTimeForm, openExternalEventInfo, openTaskForm } from './calendarForms';

/** What a press on an item does, wherever it is drawn. The answer is whether anything opened. */
export const useOpenCalendarItem = () => {
  const checker = useAbilityChecker();
  return useCallback(
    ({ start, end, meta = {} }: CalendarItemSpan, axis: DayAxis): boolean => {
      // Without a checker nobody may edit, so blocked times stay shut.
      const canEdit = (memberId: string | null | undefined) =>
        checker?.can(appointmentEditAbilityFor(memberId, viewerMemberId$.peek())) ?? false;
      switch (meta.type) {
        case 'task':
          openTaskForm(taskMetaToRow(meta));
          return true;
        case 'member-blocked':
          if (!canEdit(meta.assigned_organization_member_id)) return false;
          openBlockedTimeForm(meta);
          return true;
        case 'calendar-event-local':
        case 'calendar-event-remote':
        case 'calendar-event-hybrid': {
          // The item knows only its place in the grid; the axis turns its day indexes into dates.
          const { startDate, endDate } = resolveSpanDates(axis, { start, end });
          openExternalEventInfo(meta, startDate.toISOString(), endDate.toISOString());
          return true;
        }
        default:
          // An appointment needs an id, and then either has to pass `isArchivedPatientAppointment`
          // or be one that the viewer may edit. A colleague's appointment that meets neither
          // condition gives false.
          if (!meta.id || !(isArchivedPatientAppointment(meta) || canEdit(meta.assigned_organization_member_id)))
            return false;
          openAppointmentForm({ id: meta.id });
          return true;
      }
    },
    [checker],
  );
};
