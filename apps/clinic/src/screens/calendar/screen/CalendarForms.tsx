import { useValue } from '@legendapp/state/react';
import type { ComponentProps } from 'react';
import { useOrganizationMembers } from '#/library/user/useOrganizationMembers';
import { TaskFormLayer } from '#/records/tasks/form/TaskFormLayer';
import { CalendarBlockedTimeForm } from '../blockedTime/CalendarBlockedTimeForm';
import { ClosedVisitsLayer } from '../closedVisits/ClosedVisitsLayer';
import { ExternalEventInfoLayer } from '../externalEvent/ExternalEventInfoLayer';
import { singleSelectedId } from '../filters/prefillFromFilters';
import { blockedTimeForm$, closeTaskForm, taskForm$ } from '../state/calendarForms';
import { CalendarAppointmentForm } from './CalendarAppointmentForm';

/**
 * All forms and layers over the calendar. A new item is for the doctor in whose lane it was created, or to whom the
 * calendar is filtered, unless that doctor has left the clinic. An absence then asks for another one.
 */
export default function CalendarForms(props: ComponentProps<typeof CalendarAppointmentForm>) {
  const members = useOrganizationMembers();
  const unlessLeft = (memberId: string | null | undefined) =>
    members.find(({ id }) => id === memberId)?.disabled_at ? null : (memberId ?? null);
  const filteredId = singleSelectedId(props.filters.assignedOrganizationMemberIds);
  const memberId = unlessLeft(filteredId);
  const task = useValue(taskForm$);
  const blockedTime = useValue(blockedTimeForm$);
  const awayId = blockedTime.memberId ?? filteredId;
  return (
    <>
      <CalendarAppointmentForm {...props} />
      <ExternalEventInfoLayer />
      <TaskFormLayer
        isOpen={task.isOpen}
        onClose={closeTaskForm}
        existingTask={task.existingTask}
        newTaskDueAt={task.dueAt}
        newTaskDueIsAllDay={task.isAllDay}
        newTaskAssigneeId={unlessLeft(task.memberId) ?? memberId}
      />
      <CalendarBlockedTimeForm
        newBlockedMemberId={unlessLeft(awayId)}
        isMemberAsked={!!awayId && !unlessLeft(awayId)}
      />
      <ClosedVisitsLayer />
    </>
  );
}
