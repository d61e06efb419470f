/*
 * Checks that task filters survive the way from the address to the filter object and back, and
 * that the status pills lead to the right filters. The second test is a chain: each press starts
 * from the axis that the one before it left, so the order of its expectations matters.
 */
import { expect, it } from 'vitest';
import { readUrlValues, writeUrlValues } from '#/library/lists/urlState/urlValues';
import {
  EMPTY_TASK_FILTERS,
  taskFiltersFromUrl,
  taskFiltersParsersByUrlKey,
  taskFiltersToUrl,
} from './taskListFilters';
import { resolveStatusAxis, statusSelectionKeys } from './taskStatusPills';

const ID = '0a1b2c3d-0000-4000-8000-00000000000a';

it.each([
  [{}, {}],
  [
    { status: 'open', overdue: 'true' },
    { status: 'open', overdue: true },
  ],
  [
    { role: 'doctor,admin', due: 'nextWeek' },
    { roles: ['doctor', 'admin'], due: 'nextWeek' },
  ],
  [
    { member: `${ID},__empty__`, mine: 'true' },
    { members: [ID, null], mine: true },
  ],
])('the address %j narrows tasks to %j', (address, narrowed) => {
  const filters = taskFiltersFromUrl(readUrlValues(taskFiltersParsersByUrlKey, address));
  expect(filters).toEqual({ ...EMPTY_TASK_FILTERS, ...narrowed });
  const texts = writeUrlValues(taskFiltersParsersByUrlKey, taskFiltersToUrl(filters));
  // The first row also proves that filters at their empty values leave no text in the address.
  expect(JSON.parse(JSON.stringify(texts))).toEqual(address);
});

it('chooses "open" together with "overdue", until another status is chosen', () => {
  let axis = resolveStatusAxis({ prev: EMPTY_TASK_FILTERS, nextStatusKeys: ['status.all', 'status.overdue'] });
  // Works like a group with several choices: a key that is shown is taken out, another one is
  // appended. While open and overdue are chosen, pressing overdue passes on ['status.open'].
  const press = (key: string) => {
    const shown = statusSelectionKeys(axis);
    const nextStatusKeys = shown.includes(key) ? shown.filter((other) => other !== key) : [...shown, key];
    axis = resolveStatusAxis({ prev: axis, nextStatusKeys });
    return [axis.status, axis.overdue];
  };
  expect(statusSelectionKeys(axis)).toEqual(['status.open', 'status.overdue']);
  expect(press('status.overdue')).toEqual(['open', false]);
  expect(press('status.overdue')).toEqual(['open', true]);
  expect(press('status.completed')).toEqual(['completed', false]);
  expect(press('status.overdue')).toEqual(['open', true]);
  // Taking out open leaves only the key of overdue, which cannot stand without a status, so both
  // go.
  expect(press('status.open')).toEqual([null, false]);
  expect(press('status.open')).toEqual(['open', false]);
  expect(press('status.all')).toEqual([null, false]);
});
