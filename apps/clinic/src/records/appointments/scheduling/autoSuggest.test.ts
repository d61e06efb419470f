import { expect, it } from 'vitest';
import { Temporal } from '../../../utils/plainDates';
import { resolveAutoSuggest, resolveSplitSuggest } from './autoSuggest';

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
  const write = (value: Temporal.PlainTime | null) => value?.toString({ smallestUnit: 'minute' }) ?? null;
  expect({ ...decision, apply: write(decision.apply), record: write(decision.record) }).toEqual(expected);
});

it('goes on suggesting dates to somebody who has set the time', () => {
  const first = { date: '2027-03-06', time: '09:00' };
  const filled = resolveSplitSuggest({
    applied: { date: null, time: null },
    current: { date: null, time: null },
    suggestion: first,
    dateOverridden: false,
    timeOverridden: false,
  });
  expect(filled).toMatchObject({ applyDate: first.date, applyTime: first.time, record: first });

  const changed = resolveSplitSuggest({
    ...filled,
    applied: filled.record,
    current: { ...first, time: '16:30' },
    suggestion: { date: '2027-03-07', time: '10:00' },
  });
  const record = { date: '2027-03-07', time: '16:30' };
  const decided = { dateOverridden: false, timeOverridden: true, applyTime: null, record };
  expect(changed).toEqual({ ...decided, applyDate: '2027-03-07' });

  // What is remembered now equals the user's time: only the flag still tells that it is theirs.
  const next = { ...changed, applied: record, current: record };
  expect(resolveSplitSuggest({ ...next, suggestion: { date: '2027-03-07', time: '11:00' } })).toEqual({
    ...decided,
    applyDate: null,
  });
  expect(resolveSplitSuggest({ ...next, suggestion: null })).toEqual({ ...decided, applyDate: null });
});
