/*
 * Describes the export of tasks: the columns with the value that each takes from a row, and the
 * texts that name the active filters. The accessors work on the row alone, without queries. Of the
 * describers only the one for members reads the database, because its filter holds ids, not names.
 */
import type { ExportConfig } from '#/library/export/ExportConfig';
import { readMemberNames } from '#/records/team/memberQueries';
import { lineOf, searchLine } from '#/records/treatments/list/treatmentExport';
import { getFullName } from '#/utils/getFullName';
import { TASK_ROLE_LABELS } from '../filters/taskAssignees';
import type { TaskListFilters } from '../filters/taskListFilters';
import type { TaskFormRow } from '../taskMetaToRow';
import { wholeDayOf } from './taskDue';
import { TASK_DUE_LABELS, TASK_STATUS_LABELS, UNASSIGNED_LABEL } from './taskLabels';

/** How tasks are written into files. */
export const tasksExportConfig: ExportConfig<TaskFormRow, TaskListFilters & { search: string | null }> = {
  title: 'المهام',
  filename: 'tasks',
  columns: {
    description: { header: 'المهمّة', accessor: ({ description }) => description ?? '', width: 30 },
    assignee: {
      header: 'المُعيَّن',
      // The id decides, not the names: a task whose assignee's names are missing isn't shown as
      // unassigned.
      accessor: (task) =>
        task.assigned_organization_member_id
          ? getFullName({ first_name: task.assignee_first_name, last_name: task.assignee_last_name })
          : UNASSIGNED_LABEL,
      width: 20,
    },
    due_at: {
      header: 'تاريخ الوجوب',
      type: 'datetime',
      // A task for a whole day gives its date alone, such as '2026-12-23', which is then written
      // without a time. Others fall back to the instant in `due_at`, or null if there is none.
      accessor: (task) => wholeDayOf(task)?.toString() ?? task.due_at,
      width: 16,
    },
    status: {
      header: 'الحالة',
      accessor: ({ completed_at }) => (completed_at ? 'منجزة' : 'غير منجزة'),
      width: 10,
    },
    completed_at: {
      header: 'تاريخ الإنجاز',
      type: 'datetime',
      accessor: ({ completed_at }) => completed_at,
      width: 16,
    },
    notes: { header: 'ملاحظات', accessor: ({ notes }) => notes ?? '', width: 30 },
  },
  filterDescribers: {
    mine: () => 'مهامي',
    status: (status) => lineOf('الحالة', [TASK_STATUS_LABELS[status]]),
    overdue: () => TASK_STATUS_LABELS.overdue,
    unassigned: () => 'شامل غير المعيَّنة',
    roles: (roles) =>
      lineOf(
        'الأدوار',
        roles.map((role) => TASK_ROLE_LABELS[role]),
      ),
    // A null among the ids stands for unassigned tasks. It is no id to look up, so it is taken out
    // before the query, and its label is added after the names: ['rana', null] ends in 'رنا
    // الحلبي، غير معيّنة'.
    members: async (ids, db) => {
      const members = await readMemberNames(
        db,
        ids.filter((id) => id !== null),
      );
      return lineOf('الأعضاء', [...members.map(getFullName), ids.includes(null) ? UNASSIGNED_LABEL : null]);
    },
    due: (due) => lineOf('الوجوب', [TASK_DUE_LABELS[due]]),
    search: searchLine,
  },
};
