/*
 * Checks that treatment filters survive the way from URL values to filters and back, and that they
 * decide the default sort and the key under which a chosen sort is kept. The URL cases pass
 * through the same parsers in both directions, so they also fix which values are dropped and how
 * the rest are rewritten.
 */
import { describe, expect, it } from 'vitest';
import { AUTO_SORT } from '#/library/lists/sorting/sortSelections';
import { readUrlValues, writeUrlValues } from '#/library/lists/urlState/urlValues';
import { getTreatmentSortScopeKey, resolveTreatmentSort, type TreatmentSortKey } from './treatmentSorts';
import {
  EMPTY_TREATMENTS_FILTERS as NONE,
  type TreatmentsFilters,
  treatmentFiltersParsersByUrlKey,
  treatmentsFiltersFromUrl,
  treatmentsFiltersToUrl,
} from './treatmentsFilters';

const ID = '0a1b2c3d-0000-4000-8000-00000000000a';
/**
 * Built from local date parts, as the filter holds a local midnight. Months count from zero, so 2
 * is March and this matches '2024-03-05'.
 */
const midnight = new Date(2024, 2, 5).toISOString();

// Each case gives the URL values, the filters that differ from the empty ones, and the values
// written back. Invalid entries are dropped one by one: '11,19,51' keeps 11 and 51. If none is
// left, as with 'nobody', the filter is null and not an empty list.
it.each<[Record<string, string>, Partial<TreatmentsFilters>, Record<string, string>]>([
  [{}, {}, {}],
  [{ treatmentStatus: 'done,foo' }, { treatmentStatuses: ['done'] }, { treatmentStatus: 'done' }],
  [{ involvedTeeth: '11,19,51' }, { involvedTeeth: ['Tooth11', 'Tooth51'] }, { involvedTeeth: '11,51' }],
  [{ doctor: '__empty__' }, { assignedDoctorIds: [null] }, { doctor: '__empty__' }],
  [{ doctor: 'nobody' }, {}, {}],
  [
    { patient: ID.toUpperCase(), treatmentType: `x,${ID}`, treatmentLabel: ID, patientLabel: ID },
    { patientProfileIds: [ID], treatmentTypeIds: [ID], treatmentLabelIds: [ID], patientLabelIds: [ID] },
    { patient: ID, treatmentType: ID, treatmentLabel: ID, patientLabel: ID },
  ],
  [{ startFrom: '2024-03-05', startTo: '5.3.2024' }, { startDate: midnight }, { startFrom: '2024-03-05' }],
])('the URL values %j are read as %j', (address, narrowed, written) => {
  const filters = treatmentsFiltersFromUrl(readUrlValues(treatmentFiltersParsersByUrlKey, address));
  expect(filters).toEqual({ ...NONE, ...narrowed });
  const texts = writeUrlValues(treatmentFiltersParsersByUrlKey, treatmentsFiltersToUrl(filters));
  // An unset filter has to be absent after the trip through JSON; a null would remain and fail the
  // comparison.
  expect(JSON.parse(JSON.stringify(texts))).toEqual(written);
});

describe('the sort', () => {
  // A start or end date changes only the default: in the last case the chosen sort stays, although
  // the automatic one would be 'recentlyStarted'.
  it.each<[Partial<TreatmentsFilters>, TreatmentSortKey | typeof AUTO_SORT, TreatmentSortKey]>([
    [{}, AUTO_SORT, 'recentlyAdded'],
    [{ startDate: midnight }, AUTO_SORT, 'recentlyStarted'],
    [{ endDate: midnight }, 'recentlyAdded', 'recentlyAdded'],
  ])('with the filters %j and %s chosen is %s', (filters, chosen, sort) => {
    expect(resolveTreatmentSort({ ...NONE, ...filters }, chosen)).toBe(sort);
  });

  it('is remembered for the same filters only, regardless of their order', () => {
    const scopeOf = (filters: Partial<TreatmentsFilters>) => getTreatmentSortScopeKey({ ...NONE, ...filters });
    // An empty list means no filter, just as null does, so both need the same key.
    expect(scopeOf({ patientLabelIds: [] })).toBe(scopeOf({}));
    expect(scopeOf({ involvedTeeth: ['Tooth21', 'Tooth11'] })).toBe(scopeOf({ involvedTeeth: ['Tooth11', 'Tooth21'] }));
    // The same day as first or as last day is a different filter, so the key must depend on the
    // field too.
    expect(scopeOf({ startDate: midnight })).not.toBe(scopeOf({ endDate: midnight }));
  });
});
