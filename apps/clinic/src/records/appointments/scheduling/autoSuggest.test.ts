/*
 * Tests how a form's suggestions give way to what the user enters. Each decision compares what was
 * last filled in, what the field holds now and what is suggested now. It returns what to write,
 * what to remember and whether the user has taken over. The first function decides on a single
 * time; the second on a date and a time together, where each has a flag that is passed on to the
 * next call.
 */
import { expect, it } from 'vitest';
import { Temporal } from '#/utils/plainDates';
import { resolveAutoSuggest, resolveSplitSuggest } from './autoSuggest';

// The times are what was applied, what is there and what is suggested. With 10:00 applied, a field
// at 12:00 or an empty one is the user's. With nothing applied yet, the 09:00 already there
// doesn't count as theirs and is replaced by 10:00.
it.each([
  ['fills in the first suggestion', [null, '09:00', '10:00'], { override: false, apply: '10:00', record: '10:00' }],
  ['follows a new one', ['10:00', '10:00', '11:00'], { override: false, apply: '11:00', record: '11:00' }],
  ['leaves what is there already', ['10:00', '10:00', '10:00'], { override: false, apply: null, record: '10:00' }],
  ["leaves the user's own", ['10:00', '12:00', '11:00'], { override: true, apply: null, record: null }],
  ['leaves a field that the user has emptied', ['10:00', null, '11:00'], { override: true, apply: null, record: null }],
  ['waits for a suggestion', ['10:00', '10:00', null], { override: false, apply: null, record: null }],
])('%s', (_name, [applied, current, suggestion], expected) => {
  const time = (text: string | null | undefined) => (text ? Temporal.PlainTime.from(text) : null);
  const decision = resolveAutoSuggest({ applied: time(applied), current: time(current), suggestion: time(suggestion) });
  // Written to the minute, as the seconds would otherwise turn 10:00 into 10:00:00.
  const write = (value: Temporal.PlainTime | null) => value?.toString({ smallestUnit: 'minute' }) ?? null;
  expect({ ...decision, apply: write(decision.apply), record: write(decision.record) }).toEqual(expected);
});

const none = { date: null, time: null };
const unset = { dateOverridden: false, timeOverridden: false };

it('keeps the day that is shown to somebody who sets the time', () => {
  const first = { date: '2027-03-06', time: '09:00' };
  const filled = resolveSplitSuggest({ ...unset, applied: none, current: none, suggestion: first });
  expect(filled).toMatchObject({ applyDate: first.date, applyTime: first.time, record: first });

  // Only the time differs from what was filled in, so only the time is the user's.
  const current = { ...first, time: '16:30' };
  const later = { date: '2027-03-07', time: '10:00' };
  // `filled` hands on its flags and its record, as one round does to the next.
  const changed = resolveSplitSuggest({ ...filled, applied: filled.record, current, suggestion: later });
  // The date isn't flagged as the user's, yet 7 March is not applied: their 16:30 was chosen for
  // the 6th and should stay on it.
  const decided = { dateOverridden: false, timeOverridden: true, applyDate: null, applyTime: null, record: current };
  expect(changed).toEqual(decided);
  // What is remembered now equals the user's time: only the flag still tells that it is theirs.
  expect(resolveSplitSuggest({ ...changed, applied: current, current, suggestion: later })).toEqual(decided);
});

it('suggests a day to somebody who has set only the time', () => {
  const current = { date: null, time: '16:30' };
  const suggestion = { date: '2027-03-07', time: '10:00' };
  // The time is flagged from the start and no date is shown that could be kept, so the suggested
  // day is filled in and 16:30 stays.
  expect(resolveSplitSuggest({ ...unset, timeOverridden: true, applied: none, current, suggestion })).toMatchObject({
    applyDate: suggestion.date,
    applyTime: null,
  });
});

// The opposite of setting the time: with the date moved to the 8th, the time still equals the
// applied 09:00 and so follows the suggestion to 11:00.
it('goes on suggesting times to somebody who has set the date', () => {
  const applied = { date: '2027-03-06', time: '09:00' };
  const current = { ...applied, date: '2027-03-08' };
  const suggestion = { date: '2027-03-08', time: '11:00' };
  expect(resolveSplitSuggest({ ...unset, applied, current, suggestion })).toMatchObject({
    applyDate: null,
    applyTime: '11:00',
    record: suggestion,
  });
});
