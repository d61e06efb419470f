/*
 * Runs the export of tasks against a test database and checks the texts of a row and the summary
 * of the filters. `exported` builds the payload for a single task, and `textsOf` turns its cells
 * into the texts that a reader would see.
 */
import { expect, it } from 'vitest';
import { buildExportPayload } from '#/library/export/buildExportPayload';
import { toDisplayText } from '#/library/export/formatCell';
import { openTestDatabase } from '#test/openTestDatabase';
import { EMPTY_TASK_FILTERS, type TaskListFilters } from '../filters/taskListFilters';
import type { TaskFormRow } from '../taskMetaToRow';
import { tasksExportConfig } from './tasksExportConfig';

const task = { description: 'شراء قفازات', notes: null, due_at: '2026-12-22T08:30:00.000Z', completed_at: null };

const exported = async (row: object, filters: Partial<TaskListFilters & { search: string }> = {}) => {
  const { db, insert, powersync } = await openTestDatabase();
  // The membership and the profile share a `user_id`: that is how the member id 'rana' in a filter
  // leads to a name.
  await insert('user_organization_associations', { id: 'rana', user_id: 'user' });
  await insert('user_profiles', { id: 'profile', user_id: 'user', first_name: 'رنا', last_name: 'الحلبي' });
  const payload = await buildExportPayload({
    config: tasksExportConfig,
    rows: [{ ...task, ...row } as TaskFormRow],
    filters: { ...EMPTY_TASK_FILTERS, search: null, ...filters },
    db,
    organizationId: 'clinic',
    organizationName: 'الياسمين',
    locale: 'ar-SY-u-nu-latn',
  });
  await powersync.close();
  return payload;
};
const textsOf = async (row: object) => {
  const { columns, rows } = await exported(row);
  // A cell is formatted by the type of the column at the same index; columns without a type count
  // as text.
  return rows[0]?.map((cell, index) => toDisplayText(cell, columns[index]?.type ?? 'text', 'en-GB'));
};

it('writes a task with the time at which it is due', async () => {
  // Formatted in the time zone of the machine, since the export shows local time, too: a fixed
  // '08:30' would hold in UTC alone.
  const time = new Intl.DateTimeFormat('en-GB', { hour: '2-digit', minute: '2-digit' }).format(new Date(task.due_at));
  expect(await textsOf({})).toEqual(['1', 'شراء قفازات', 'غير معيّنة', `22/12/2026, ${time}`, 'غير منجزة', '', '']);
});

it('writes a task for a whole day with its date alone', async () => {
  // The row still has a `due_at` on the 22nd, so the 23rd in the result shows that `due_date`
  // wins. The assignee has an id but no names, which gives an empty cell, not the label for
  // unassigned tasks.
  const wholeDay = { due_is_all_day: 1, due_date: '2026-12-23', assigned_organization_member_id: 'new' };
  expect(await textsOf(wholeDay)).toEqual(['1', 'شراء قفازات', '', '23/12/2026', 'غير منجزة', '', '']);
});

it('names the filters of the list', async () => {
  // Filters at their empty values add no lines to the summary.
  expect((await exported({})).filterSummary).toEqual([]);
  const { filterSummary } = await exported(
    {},
    {
      mine: true,
      status: 'open',
      overdue: true,
      unassigned: true,
      roles: ['doctor', 'admin'],
      members: ['rana', null],
      due: 'nextWeek',
      search: 'قفازات',
    },
  );
  expect(filterSummary).toEqual([
    'مهامي',
    'الحالة: غير المكتملة',
    'المتأخرة',
    'شامل غير المعيَّنة',
    'الأدوار: كل الأطباء، كل المديرين',
    'الأعضاء: رنا الحلبي، غير معيّنة',
    'الوجوب: الأسبوع القادم',
    'البحث: «قفازات»',
  ]);
});
