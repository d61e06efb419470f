import type { StoredRow } from '@quorvelane/domain/tables';
import { changesSince } from '#/components/forms/changesSince';
import {
  type ColumnValues,
  type Complete,
  type EditedColumns,
  type StoredValues,
  storedColumns,
} from '#/library/data/storedColumns';
import {
  isoToPlainDateTime,
  type PlainDate,
  type PlainTime,
  plainDateFromStored,
  plainDateTimeToISO,
} from '#/utils/plainDates';
import { storedText } from '#/utils/storedText';
import type { TaskFormRow } from '../taskMetaToRow';

export type TaskReminder = { id: string; remind_at: string; is_all_day: boolean };

/** The columns that the form edits, except those of the due date. */
const TASK_COLUMNS = {
  description: storedText,
  notes: storedText,
  /** The assignee's membership. */
  assigned_organization_member_id: storedText,
} satisfies EditedColumns<'todos'>;

/** A task as its form holds it. */
export type TaskFormValues = ColumnValues<typeof TASK_COLUMNS> & {
  due_on?: PlainDate | null;
  /** Without it, the task is due on a whole day. */
  due_time?: PlainTime | null;
  is_completed?: boolean;
  /** Absent for a stored task if the form doesn't show reminders. */
  reminders?: readonly TaskReminder[];
};

type Due = Pick<StoredRow<'todos'>, 'due_at' | 'due_is_all_day' | 'due_date'>;

/** A task as it is stored, except for what its writer adds. */
export type TaskValues = StoredValues<typeof TASK_COLUMNS> & Due;

/** Due at a moment; null for never. */
export const dueAt = (moment: string | null): Due => ({ due_at: moment, due_is_all_day: 0, due_date: null });

const storedDue = ({ due_on: date, due_time: time }: TaskFormValues): Due => {
  if (!date) return dueAt(null);
  const moment = plainDateTimeToISO(date.toPlainDateTime(time ?? undefined));
  return time ? dueAt(moment) : { due_at: moment, due_is_all_day: 1, due_date: date.toString() };
};

export const formValuesToTask = (values: TaskFormValues): TaskValues => ({
  ...storedColumns(TASK_COLUMNS, values),
  ...storedDue(values),
});

/** The columns that an edit writes. All others keep what colleagues have stored meanwhile. */
export const taskChanges = (opened: TaskFormValues, values: TaskFormValues): Partial<TaskValues> =>
  changesSince(formValuesToTask(opened), formValuesToTask(values), [['due_at', 'due_is_all_day', 'due_date']]);

/** When a task is due, for the form. A whole day is the same in every zone, whatever moment was stored for it. */
export const dueParts = (dueAt: string | null, isAllDay: boolean, dueDate: string | null = null) => {
  const moment = isoToPlainDateTime(dueAt);
  return {
    due_on: (isAllDay && plainDateFromStored(dueDate)) || moment?.toPlainDate() || null,
    due_time: (!isAllDay && moment?.toPlainTime()) || null,
  };
};

export const taskToFormValues = (task: TaskFormRow): Complete<Omit<TaskFormValues, 'reminders'>> => ({
  description: task.description,
  notes: task.notes,
  assigned_organization_member_id: task.assigned_organization_member_id,
  is_completed: Boolean(task.completed_at),
  ...dueParts(task.due_at, Boolean(task.due_is_all_day), task.due_date),
});
