/*
 * Checks how a patient's treatment filters pass between three forms: the texts in the address, the
 * filters themselves and the values of the pills. The first table goes from address to filters and
 * back, the second group between filters and pills, and the last test between filters and a range
 * of days. Expected filters are written as differences from the empty ones.
 */
import { describe, expect, it } from 'vitest';
import { datePatch, dateRangeFromState } from '#/library/lists/dateRangeFilters';
import { readUrlValues, writeUrlValues } from '#/library/lists/urlState/urlValues';
import { patientTreatmentsParsers } from '#/records/treatments/filters/patientTreatmentsParsers';
import {
  EMPTY_PATIENT_TREATMENTS_FILTERS as NONE,
  type PatientTreatmentsFilters,
} from '#/records/treatments/list/patientTreatmentsFilters';
import { Temporal } from '#/utils/plainDates';
import { filtersFromSelection, selectionFromFilters, withTreatmentTypes } from './patientTreatmentsSelection';
import {
  hasPatientTreatmentsFilters,
  patientTreatmentsFilters,
  patientTreatmentsUrlPatch,
} from './patientTreatmentsUrl';

const ID = '0a1b2c3d-0000-4000-8000-00000000000a';
/**
 * Months count from 0, so this is 5 March at local midnight, written in UTC. The text depends on
 * the time zone of the machine, which is why it is computed and not spelled out.
 */
const midnight = new Date(2024, 2, 5).toISOString();

// Invalid parts are dropped one by one: "done,foo" keeps "done", and "foo" alone leaves no filter.
// Ids are read in lower case, and a date without leading zeros is ignored.
it.each<[Record<string, string>, Partial<PatientTreatmentsFilters>, Record<string, string>]>([
  [{}, {}, {}],
  [{ tStatus: 'done,foo' }, { statuses: ['done'] }, { tStatus: 'done' }],
  [{ tStatus: 'foo', tPay: '' }, {}, {}],
  [{ tDoctors: '__empty__' }, { doctorIds: [null] }, { tDoctors: '__empty__' }],
  [
    { tServices: ID.toUpperCase(), tLabels: `x,${ID}` },
    { treatmentTypeIds: [ID], labelIds: [ID] },
    { tServices: ID, tLabels: ID },
  ],
  [{ tFrom: '2024-3-5' }, {}, {}],
  [{ tFrom: '2024-03-05' }, { startDate: midnight }, { tFrom: '2024-03-05' }],
])('reads the address %j as the filters %j, and writes them as %j', (address, narrowed, written) => {
  const state = readUrlValues(patientTreatmentsParsers, address);
  const filters = patientTreatmentsFilters(state);
  expect(filters).toEqual({ ...NONE, ...narrowed });
  // An address whose values are all invalid must count as having no filters, just like an empty
  // one.
  expect(hasPatientTreatmentsFilters(state)).toBe(Object.keys(narrowed).length > 0);
  const texts = writeUrlValues(patientTreatmentsParsers, patientTreatmentsUrlPatch(filters));
  // All keys are there: one that is undefined removes its filter from the address.
  expect(Object.keys(texts)).toHaveLength(7);
  // The round trip through JSON drops the undefined keys, so only the filters that stay in the
  // address are compared.
  expect(JSON.parse(JSON.stringify(texts))).toEqual(written);
});

describe('the pills', () => {
  const some: PatientTreatmentsFilters = {
    ...NONE,
    statuses: ['done'],
    paymentStatuses: ['paid'],
    doctorIds: [null, ID],
    labelIds: ['urgent'],
  };
  // The order matters, as the lists are compared exactly: status, payment, doctor, label. No
  // doctor is "__none__" among the pills but "__empty__" in the address.
  const chosen = ['status.done', 'pay.paid', 'doctor.__none__', `doctor.${ID}`, 'label.urgent'];

  // A service filter selects none of these pills, yet the reset pill isn't selected either,
  // because a filter is active.
  it.each<[PatientTreatmentsFilters, string[]]>([
    [NONE, ['reset']],
    [withTreatmentTypes(NONE, ['', ID]), []],
    [some, chosen],
  ])('show %j', (filters, selection) => {
    expect(selectionFromFilters(filters)).toEqual(selection);
  });

  // In the first case "reset" is still in the new selection, but it was there before, so it clears
  // nothing. In the last case it is newly added, and the service filter goes too. Payment statuses
  // come out in their fixed order, labels in the order they were chosen.
  it.each<[string, PatientTreatmentsFilters, string[], PatientTreatmentsFilters]>([
    ['add a status', NONE, ['reset', 'status.done'], { ...NONE, statuses: ['done'] }],
    ['sort the statuses', NONE, ['pay.paid', 'pay.unpaid'], { ...NONE, paymentStatuses: ['unpaid', 'paid'] }],
    ['append new labels', some, [...chosen, 'label.child'], { ...some, labelIds: ['urgent', 'child'] }],
    ['remove their filters', some, [], NONE],
    ['clear all filters', withTreatmentTypes(some, [ID]), [...chosen, 'reset'], NONE],
  ])('%s', (_, filters, next, expected) => {
    expect(filtersFromSelection(filters, selectionFromFilters(filters), next)).toEqual(expected);
  });
});

it('turns two days into filters and back, and has none while an end is missing', () => {
  const range = { start: Temporal.PlainDate.from('2024-03-05'), end: Temporal.PlainDate.from('2024-03-09') };
  const filters = { ...NONE, ...datePatch(range) };
  expect(filters.startDate).toBe(midnight);
  expect(dateRangeFromState(filters)).toEqual(range);
  expect(dateRangeFromState({ ...filters, endDate: null })).toBeNull();
  // A start given as a plain day is read as the same day as the one given as a midnight timestamp.
  expect(dateRangeFromState({ ...filters, startDate: '2024-03-05' })).toEqual(range);
  expect({ ...filters, ...datePatch(null) }).toEqual(NONE);
});
