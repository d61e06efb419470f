import { expect, it } from 'vitest';
import { EMPTY_TREATMENTS_FILTERS as NONE, type TreatmentsFilters } from '#/records/treatments/list/treatmentsFilters';
import { filtersFromSelection, selectionFromFilters, withList } from './treatmentsSelection';

const some: TreatmentsFilters = {
  ...NONE,
  treatmentStatuses: ['done'],
  assignedDoctorIds: [null, 'rana'],
  involvedTeeth: ['Tooth11'],
};
const chosen = ['status.done', 'doctor.__none__', 'doctor.rana'];

it.each<[TreatmentsFilters, string[]]>([
  [NONE, ['reset']],
  [{ ...NONE, involvedTeeth: ['Tooth11'] }, []],
  [some, chosen],
])('%j shows as %j', (filters, selection) => {
  expect(selectionFromFilters(filters)).toEqual(selection);
});

it.each<[string, TreatmentsFilters, string[], TreatmentsFilters]>([
  ['narrows', NONE, ['reset', 'status.upcoming'], { ...NONE, treatmentStatuses: ['upcoming'] }],
  ['lets the last doctor go', some, ['status.done'], { ...some, assignedDoctorIds: null }],
  ['clears also what no pill of its own shows', some, [...chosen, 'reset'], NONE],
])('a press %s', (_, filters, next, expected) => {
  expect(filtersFromSelection(filters, selectionFromFilters(filters), next)).toEqual(expected);
});

it('takes a list without its gaps', () => {
  expect(withList(NONE, 'patientProfileIds', ['', 'a'])).toEqual({ ...NONE, patientProfileIds: ['a'] });
  expect(withList(some, 'involvedTeeth', null)).toEqual({ ...some, involvedTeeth: null });
});
