/*
 * Checks the conversions between the filter object, the flat parameters, the texts in the address
 * and stored values. The first table runs each case in both directions, so writing and reading
 * must undo each other there. The second only reads, because its addresses hold parts that don't
 * survive the reading. The last table passes arbitrary values to the sanitizer and compares the
 * result with the defaults plus whatever is valid.
 */
import { describe, expect, it } from 'vitest';
import { readUrlValues, writeUrlValues } from '#/library/lists/urlState/urlValues';
import {
  defaultParams,
  filtersToParams,
  isClearState,
  type PatientFilterParams,
  type PatientFilters,
  paramsToFilters,
  patientFiltersParsers,
  sanitizePersistedParams,
} from './patientFilters';

const LABEL = '0b8f5a3e-3f0e-4c1b-9d55-6a1f6f2f6c01';

/**
 * Parameters without a text are dropped, so the expected objects name only the filters that are
 * set.
 */
const inAddress = (filters: PatientFilters) =>
  Object.fromEntries(
    Object.entries(writeUrlValues(patientFiltersParsers, filtersToParams(filters))).filter(([, text]) => text),
  );
const fromAddress = (texts: Record<string, string>) => paramsToFilters(readUrlValues(patientFiltersParsers, texts));

describe('filters in the URL', () => {
  it.each<[PatientFilters, Record<string, string>]>([
    [{ clear: true }, {}],
    [
      { overdue: true, archived: true },
      { overdue: 'true', archived: 'true' },
    ],
    [{ labelIds: [LABEL] }, { labelIds: LABEL }],
    [
      { gender: ['m', 'unset'], ageBands: ['teens'] },
      { gender: 'm,unset', ageBands: 'teens' },
    ],
    [{ ageRange: { min: 0, max: 5 } }, { ageMin: '0', ageMax: '5' }],
    [
      { ageRange: { min: 20, max: 30, includeUnsetDob: true } },
      { ageMin: '20', ageMax: '30', ageIncludeUnsetDob: 'true' },
    ],
  ])('writes and reads %j as %j', (filters, texts) => {
    expect(inAddress(filters)).toEqual(texts);
    expect(fromAddress(texts)).toEqual(filters);
  });

  // Half an age range is no range, so `ageMin` alone or the flag for unset birth dates alone reads
  // as `clear`. In a list, invalid entries vanish while valid ones stay, and an upper-case id
  // comes back in lower case.
  it.each<[Record<string, string>, PatientFilters]>([
    [{ labelIds: '__empty__' }, { clear: true }],
    [{ labelIds: `nobody,__empty__,${LABEL.toUpperCase()}` }, { labelIds: [LABEL] }],
    [{ ageMin: '20' }, { clear: true }],
    [{ ageIncludeUnsetDob: 'true' }, { clear: true }],
    [{ ageMin: '2.5', ageMax: '8', ageBands: 'elders,seniors', overdue: 'yes' }, { ageBands: ['seniors'] }],
  ])('reads %j as %j', (texts, filters) => {
    expect(fromAddress(texts)).toEqual(filters);
  });
});

// The type allows this mix, although `changeFilters` takes `clear` out of the filters that it
// starts with.
it('ignores all other filters if "clear" is set', () => {
  expect(filtersToParams({ clear: true, overdue: true })).toEqual(defaultParams());
});

it.each<[unknown, Partial<PatientFilterParams>]>([
  [null, {}],
  ['text', {}],
  [{ overdue: 'true', today: true, ageMin: '7', ageMax: 9.5 }, { today: true }],
  [{ labelIds: [LABEL, 7, null], assignedToMemberIds: [] }, { labelIds: [LABEL] }],
  [
    { ageBands: ['teens', 'elders'], gender: 'm', ageMin: 7 },
    { ageBands: ['teens'], ageMin: 7 },
  ],
])('keeps only the valid parts of the stored %j', (stored, expected) => {
  const params = sanitizePersistedParams(stored);
  expect(params).toEqual({ ...defaultParams(), ...expected });
  // `ageMin` isn't among these keys, since without `ageMax` it makes no filter.
  expect(isClearState(params)).toBe(!('today' in expected || 'labelIds' in expected || 'ageBands' in expected));
});
