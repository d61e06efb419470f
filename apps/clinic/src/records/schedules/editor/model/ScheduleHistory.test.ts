/*
 * Checks how reported weeks are grouped into undo steps. `makeChanges` feeds weeks to the history
 * and moves the fake clock on, which decides whether a burst has ended; `undoAll` then collects
 * the weeks that come back. The weeks differ in Saturday's periods alone, so a short text
 * identifies each of them.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { closedWeek, type ScheduleSubject } from '#/records/schedules/week/scheduleWeek';
import { Temporal } from '#/utils/plainDates';
import { ScheduleHistory } from './ScheduleHistory';

let history: ScheduleHistory;
beforeEach(() => {
  vi.useFakeTimers();
  history = new ScheduleHistory();
});
afterEach(() => vi.useRealTimers());

/** A week with these periods on Saturday, as "9-12 14-16". */
const week = (periods: string): ScheduleSubject => {
  const [saturday, ...others] = closedWeek();
  const segments = periods.split(' ').map((period) => {
    const [start, end] = period.split('-').map((hour) => Temporal.PlainTime.from({ hour: Number(hour) }));
    return { id: period, start, end };
  });
  // The text of a period serves as its id, which lets `textOf` turn a week back into the text it
  // was made from.
  return { memberId: null, days: saturday ? [{ ...saturday, status: 'open', segments }, ...others] : [] };
};
const textOf = (subject: ScheduleSubject | undefined) => subject?.days[0]?.segments.map(({ id }) => id).join(' ');

/** Each change with the time that passes after it; "typed" ones are made in the same field. */
const makeChanges = (...changes: [periods: string, milliseconds: number, how?: 'typed'][]) => {
  for (const [periods, milliseconds, how] of changes) {
    history.see(week(periods), how);
    // A burst ends after 250 ms, so a pause of 200 continues it and one of 300 completes the step.
    vi.advanceTimersByTime(milliseconds);
  }
};
const undoAll = () => {
  const steps: (string | undefined)[] = [];
  while (history.getState().canUndo) steps.push(textOf(history.undo()));
  return steps;
};

it.each<[string, Parameters<typeof makeChanges>, string[]]>([
  [
    'each change',
    [
      ['8-9', 300],
      ['8-10', 300],
    ],
    ['8-9', '7-9'],
  ],
  [
    'a burst of changes as one',
    [
      ['8-9', 200],
      ['8-10', 200],
      ['8-11', 300],
    ],
    ['7-9'],
  ],
  [
    'nothing where a burst ends as it began',
    [
      ['8-9', 200],
      ['7-9', 300],
    ],
    [],
  ],
  [
    'slow typing as one',
    [
      ['1-9', 900, 'typed'],
      ['10-9', 900, 'typed'],
      ['10-12', 300],
    ],
    ['10-9', '7-9'],
  ],
  [
    'no typing that ends as it began',
    [
      ['1-9', 900, 'typed'],
      ['7-9', 900, 'typed'],
    ],
    [],
  ],
  [
    'nothing where periods are only put in order',
    [
      ['9-12 8-10', 300],
      ['8-12', 300],
    ],
    ['7-9'],
  ],
])('undoes %s', (_, changes, steps) => {
  // The first week only sets the starting point: with no week before it, the history is reset
  // instead of gaining a step.
  makeChanges(['7-9', 0], ...changes);
  expect(undoAll()).toEqual(steps);
});

it('redoes what was undone, until there is another change', () => {
  makeChanges(['7-9', 0], ['8-9', 300], ['8-10', 300]);
  history.undo();
  history.undo();
  // The form reports the week that `undo` has given it.
  makeChanges(['7-9', 300]);
  expect(textOf(history.redo())).toBe('8-9');
  makeChanges(['8-9', 300], ['8-12', 300]);
  // The new change has dropped "8-10", which was still waiting to be redone.
  expect(history.getState()).toEqual({ canUndo: true, canRedo: false });
  expect(undoAll()).toEqual(['8-9', '7-9']);
});

it('remembers fifty steps', () => {
  // The loop reports 52 weeks, so 51 changes, one more than is kept. The remainder keeps the hours
  // from 0 to 11 and still makes neighbouring weeks differ.
  for (let step = 0; step <= 51; step += 1) makeChanges([`${step % 12}-23`, 300]);
  expect(undoAll()).toHaveLength(50);
});
