/*
 * Checks how a press on a pill changes the filters, and how filters that come from a link are
 * corrected. Both tables list only the fields that matter and fill in the rest from the empty
 * filters.
 */
import { expect, it } from 'vitest';
import { EMPTY_TASK_FILTERS, type TaskListFilters } from '#/records/tasks/filters/taskListFilters';
import { meaningfulTaskFilters } from './meaningfulTaskFilters';
import { selectionFromTaskFilters, taskFiltersFromSelection } from './taskFiltersSelection';

const filters = (some: Partial<TaskListFilters>): TaskListFilters => ({ ...EMPTY_TASK_FILTERS, ...some });

// Each row holds the filters before, the pill pressed and the filters after. A press on the chosen
// pill takes it away: 'today' pressed on due 'today' leaves no due date.
it.each<[Partial<TaskListFilters>, string, Partial<TaskListFilters>]>([
  [{}, 'mine', { mine: true }],
  [{ status: 'completed' }, 'status.overdue', { status: 'open', overdue: true }],
  [{ due: 'today' }, 'thisWeek', { due: 'thisWeek' }],
  [{ due: 'today' }, 'today', {}],
  [{ mine: true, status: 'open' }, 'unassigned', { unassigned: true, status: 'open' }],
  [{ roles: ['doctor'] }, 'role.owner', { roles: ['doctor'] }],
  [{}, 'status.all', {}],
  // "All" also clears the status and the due date, which have pills of their own.
  [{ status: 'open', due: 'today' }, 'reset', {}],
  [{ mine: true, status: 'open' }, 'reset', {}],
])('with %j, a press on %s gives %j', (before, pressed, after) => {
  const chosen = selectionFromTaskFilters(filters(before));
  // Imitates the pills, which add or remove a value without knowing what excludes what. With due
  // 'today', a press on 'thisWeek' gives a list with both, and the conversion has to keep the new
  // one.
  const next = chosen.includes(pressed) ? chosen.filter((value) => value !== pressed) : [...chosen, pressed];
  expect(taskFiltersFromSelection(filters(before), next)).toEqual(filters(after));
});

// Each row holds the filters of a link and what they are read as, in a clinic whose one member is
// 'rana'. A list left without members equals no filter, while null is an entry that stays.
it.each<[Partial<TaskListFilters>, Partial<TaskListFilters>]>([
  [{ members: ['elsewhere'] }, {}],
  [{ members: ['rana', 'elsewhere', null] }, { members: ['rana', null] }],
  [{ overdue: true }, { overdue: true, status: 'open' }],
])('reads %j from a link as %j', (asked, meant) => {
  expect(meaningfulTaskFilters(filters(asked), [{ id: 'rana' }])).toEqual(filters(meant));
});
