/*
 * Works out the permissions for writes to the diary and the task list by joining whose row it is
 * with what is done to it, as in "own_tasks.edit". The owner comes from the row itself or, for
 * status events and reminders, from the parent row fetched with read. Where a rule maps over
 * versions, moving a row from one member to another needs the right for both.
 */
import { ACTIONS, always, isOwn, type Rules, type WriteContext } from './rule.ts';

/**
 * A row without a member counts as non-own, because isOwn is false for null.
 */
const appointmentOf = (memberId: string | null, context: WriteContext) =>
  isOwn(memberId, context) ? 'own_appointments' : 'non_own_appointments';

const taskOf = (memberId: string | null | undefined, context: WriteContext) =>
  isOwn(memberId, context) ? 'own_tasks' : 'non_own_tasks';

/** Appointments, working hours and tasks. */
export const planningRules: Rules = {
  patient_appointments: (write) => {
    const { operation, before, after, versions, changesOnly, isUnseen } = write;
    // Going from scheduled to cancelled, or back, counts here; from scheduled to completed
    // doesn't, as neither side is cancelled, and needs the plain edit right.
    const isCancelledOrRestored =
      operation === 'update' &&
      (isUnseen('status') || (before?.status === 'cancelled') !== (after?.status === 'cancelled'));
    const actions = isCancelledOrRestored ? ['cancel_or_restore'] : [ACTIONS[operation]];
    // With an unseen status nobody can tell a cancellation from another change, so both rights are
    // asked for. canceled_at may change along with the status without needing edit.
    if (isCancelledOrRestored && (isUnseen('status') || !changesOnly('status', 'canceled_at'))) actions.push('edit');
    return versions.flatMap((row) =>
      actions.map((action) => `${appointmentOf(row.assigned_organization_member_id, write)}.${action}`),
    );
  },
  patient_appointment_status_events: (write) => {
    if (write.operation !== 'insert' || !write.after) return undefined;
    const { patient_appointment_id: id, from_status, to_status } = write.after;
    // The event holds no member of its own. If the appointment isn't found, the stricter reading
    // isn't guessed at: the null member makes it a non-own one.
    const appointment = id ? write.read('patient_appointments', id) : undefined;
    const resource = appointmentOf(appointment?.assigned_organization_member_id ?? null, write);
    return [`${resource}.${[from_status, to_status].includes('cancelled') ? 'cancel_or_restore' : 'edit'}`];
  },

  todos: (write) => {
    const { operation, versions, changesOnly } = write;
    // One drag may renumber the whole list.
    if (operation === 'update' && changesOnly('order_key')) return [['own_tasks.edit', 'non_own_tasks.edit']];
    // An update that reassigns a task from the viewer to a colleague yields own_tasks.edit and
    // non_own_tasks.edit, and both are needed.
    return versions.map((row) => `${taskOf(row.assigned_organization_member_id, write)}.${ACTIONS[operation]}`);
  },
  todo_reminders: (write) =>
    write.versions.map(({ todo_id: id }) => {
      // read also finds a task that the same transaction adds, so a reminder sent along with its
      // new task is still matched to the right member.
      const task = id ? write.read('todos', id) : undefined;
      const action = id && write.isNew?.('todos', id) ? 'add' : 'edit';
      return `${taskOf(task?.assigned_organization_member_id, write)}.${action}`;
    }),

  organization_work_schedules: always('organization_settings.edit'),
  // Adding or deleting a schedule also asks for edit, since the operation isn't looked at.
  member_work_schedules: (write) =>
    write.versions.map((row) => `${appointmentOf(row.organization_association_id, write)}.edit`),
  // To take a closure back destroys nothing: it needs no right to delete appointments.
  member_blocked_times: (write) =>
    write.versions.map(
      (row) => `${appointmentOf(row.member_id, write)}.${write.operation === 'insert' ? 'add' : 'edit'}`,
    ),
  // The two actions are separate entries, not an inner list, so the member needs both of them.
  member_scheduling_preferences: (write) =>
    write.versions.flatMap((row) =>
      ['add', 'edit'].map((action) => `${appointmentOf(row.member_id, write)}.${action}`),
    ),
};
