/*
 * Checks how a task's due date passes from stored columns to the form and back into the columns
 * that an edit writes.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { dueParts, formValuesToTask, taskChanges } from './taskValues';

afterEach(() => vi.unstubAllEnvs());

/** As a clinic in Damascus stores 15 January 2027. */
const WHOLE_DAY = ['2027-01-14T21:00:00.000Z', true, '2027-01-15'] as const;

it.each(['Asia/Damascus', 'Europe/Berlin', 'Asia/Tokyo'])('keeps a whole day in %s', (zone) => {
  vi.stubEnv('TZ', zone);
  const opened = { description: 'قفازات', ...dueParts(...WHOLE_DAY) };
  // In Berlin the stored moment is 22:00 on the 14th, so the day has to come from the stored date.
  expect(opened.due_on?.toString()).toBe('2027-01-15');
  expect(taskChanges(opened, { ...opened, description: ' قفازات وسط ' })).toEqual({ description: 'قفازات وسط' });
});

it('stores a day without a time as a whole day, and a time with no day of its own', () => {
  vi.stubEnv('TZ', 'Asia/Damascus');
  const timed = dueParts('2027-01-15T07:30:00.000Z', false);
  const { due_on } = timed;
  expect(formValuesToTask(timed)).toMatchObject({
    due_at: '2027-01-15T07:30:00.000Z',
    due_is_all_day: 0,
    due_date: null,
  });
  expect(taskChanges(timed, { due_on })).toEqual({ due_at: WHOLE_DAY[0], due_is_all_day: 1, due_date: WHOLE_DAY[2] });
  // `due_is_all_day` is 0 before and after, but the three due columns are written together.
  expect(taskChanges(timed, {})).toEqual({ due_at: null, due_is_all_day: 0, due_date: null });
});
