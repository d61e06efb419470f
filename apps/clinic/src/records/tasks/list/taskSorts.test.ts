/*
 * Checks which order a task list gets for its filters and a chosen order, and under which key that
 * choice is remembered. The cases spread a few filters over the empty ones, so the rest keep their
 * empty values.
 */
import { expect, it } from 'vitest';
import { EMPTY_TASK_FILTERS } from '../filters/taskListFilters';
import { getTaskSortOptions, getTaskSortScopeKey, resolveTaskSort } from './taskSorts';

it.each([
  [{}, 'dueSoonest'],
  [{ status: 'open' }, 'dueSoonest'],
  [{ status: 'completed', due: 'today' }, 'recentlyCompleted'],
] as const)('with the filters %j, the default order is %s', (filters, usual) => {
  const all = { ...EMPTY_TASK_FILTERS, ...filters };
  expect(resolveTaskSort(all, 'auto')).toBe(usual);
  expect(resolveTaskSort(all, 'oldestAdded')).toBe('oldestAdded');
  // The manual order is only offered where tasks can be moved.
  expect(resolveTaskSort(all, 'manual')).toBe(usual);
  expect(getTaskSortOptions(all, { includeManual: true }).at(-1)).toBe('manual');
});

it('remembers an order for exactly these filters, without those that are switched off', () => {
  expect(getTaskSortScopeKey(EMPTY_TASK_FILTERS)).toBe('all');
  // `roles` is an empty list here, not false, yet it is left out of the key as well.
  expect(getTaskSortScopeKey({ ...EMPTY_TASK_FILTERS, mine: true, roles: [] })).toBe('[["mine",true]]');
});
