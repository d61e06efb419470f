/*
 * Decides what a press on a calendar item will do, without doing it yet. The kind of item in
 * `meta.type` selects the form, and the returned handler opens it through `calendarForms`. A null
 * tells the caller before any press that there is nothing to open.
 */
import { useCallback } from 'react';
import { type DayAxis, resolveSpanDates } from '#/components/calendar/dayAxis';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { appointmentEditAbilityFor } from '#/records/appointments/appointmentAbilities';
import type { CalendarItemSpan } from '#/records/appointments/block/calendarItem';
import { taskMetaToRow } from '#/records/tasks/taskMetaToRow';
import { openAppointmentForm, openBlockedTimeForm, openExternalEventInfo, openTaskForm } from './calendarForms';

/**
 * Returns a function that finds the press handler of an item; null for an item that the viewer may not open.
 *
 *     const open = openerOf(span, axis);
 *     return <RawBlockBase span={span} onPress={open ?? undefined} />;
 */
export const useItemOpener = () => {
  const checker = useAbilityChecker();
  return useCallback(
    ({ start, end, meta = {} }: CalendarItemSpan, axis: DayAxis): (() => void) | null => {
      // `peek` reads the viewer without subscribing. While there is no checker the result is
      // undefined, which counts as no.
      const canEdit = (memberId: string | null | undefined) =>
        checker?.can(appointmentEditAbilityFor(memberId, viewerMemberId$.peek()));
      switch (meta.type) {
        case 'task':
          return () => openTaskForm(taskMetaToRow(meta));
        case 'member-blocked':
          return canEdit(meta.assigned_organization_member_id) ? () => openBlockedTimeForm(meta) : null;
        case 'calendar-event-local':
        case 'calendar-event-remote':
        case 'calendar-event-hybrid':
          // The dates are resolved at the press, not for each item drawn.
          return () => {
            const { startDate, endDate } = resolveSpanDates(axis, { start, end });
            openExternalEventInfo(meta, startDate.toISOString(), endDate.toISOString());
          };
        // Appointments have none of the types above. They need only an id, not the right to edit;
        // an item without `meta` ends here too and gets null.
        default: {
          const { id } = meta;
          return id ? () => openAppointmentForm({ id }) : null;
        }
      }
    },
    [checker],
  );
};
