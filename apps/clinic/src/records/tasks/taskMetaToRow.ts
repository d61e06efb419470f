import type { StoredRow } from '@quorvelane/domain/tables';
import type { TaskItemMeta } from '../appointments/block/calendarItem';

/** A stored task, with what lists show of its assignee and reminders. */
export type TaskFormRow = StoredRow<'todos'> & {
  key: string;
  assignee_user_id: string | null;
  assignee_first_name: string | null;
  assignee_last_name: string | null;
  reminder_count: number | null;
};

/** Makes the row for the form from a task in the calendar. What the calendar doesn't know is null. */
export const taskMetaToRow = (task: TaskItemMeta): TaskFormRow => ({
  id: task.id,
  key: task.id,
  description: task.description,
  notes: task.notes,
  completed_at: task.completed_at,
  due_at: task.due_at,
  due_is_all_day: task.due_is_all_day ? 1 : 0,
  due_date: task.due_date,
  order_key: null,
  organization_id: null,
  assigned_organization_member_id: task.assigned_organization_member_id,
  created_by_organization_member_id: null,
  created_at: null,
  updated_at: null,
  assignee_user_id: null,
  assignee_first_name: null,
  assignee_last_name: null,
  reminder_count: null,
});
