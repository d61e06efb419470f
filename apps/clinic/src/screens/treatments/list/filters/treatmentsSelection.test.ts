/*
 * Checks the translation between the filters of the treatments list and its pill values in both
 * directions, and the helper that writes one list field. The expectations compare whole filter
 * objects, so a field that changes by accident fails them too.
 */
import { expect, it } from 'vitest';
import { EMPTY_TREATMENTS_FILTERS as NONE, type TreatmentsFilters } from '#/records/treatments/list/treatmentsFilters';
import { filtersFromSelection, selectionFromFilters, withList } from './treatmentsSelection';

/**
 * Teeth have no pill, so `some` also shows that a press on a pill leaves such a filter alone.
 */
const some: TreatmentsFilters = {
  ...NONE,
  treatmentStatuses: ['done'],
  assignedDoctorIds: [null, 'rana'],
  involvedTeeth: ['Tooth11'],
};
/**
 * Statuses come before doctors, and the null doctor becomes `doctor.__none__`.
 */
const chosen = ['status.done', 'doctor.__none__', 'doctor.rana'];

it.each<[TreatmentsFilters, string[]]>([
  [NONE, ['reset']],
  [{ ...NONE, involvedTeeth: ['Tooth11'] }, []],
  [some, chosen],
])('shows the filters %j as the pills %j', (filters, selection) => {
  expect(selectionFromFilters(filters)).toEqual(selection);
});

it.each<[string, TreatmentsFilters, string[], TreatmentsFilters]>([
  ['that chooses a status', NONE, ['reset', 'status.upcoming'], { ...NONE, treatmentStatuses: ['upcoming'] }],
  ['that removes the last doctor', some, ['status.done'], { ...some, assignedDoctorIds: null }],
  ['on "all", which also clears filters of other pills', some, [...chosen, 'reset'], NONE],
])('changes the filters after a press %s', (_, filters, next, expected) => {
  // The previous selection is derived from `filters`, because only the difference to `next` tells
  // whether "all" was pressed.
  expect(filtersFromSelection(filters, selectionFromFilters(filters), next)).toEqual(expected);
});

it('drops the empty values of a list', () => {
  expect(withList(NONE, 'patientProfileIds', ['', 'a'])).toEqual({ ...NONE, patientProfileIds: ['a'] });
  expect(withList(some, 'involvedTeeth', null)).toEqual({ ...some, involvedTeeth: null });
});
