/*
 * Checks which patient, chair and doctor a new appointment takes over from the calendar's filters,
 * depending on whose appointments the viewer may add.
 */
import { expect, it } from 'vitest';
import { appointmentPrefillFromFilters } from './prefillFromFilters';

const both = { canAddOwnAppointment: true, canAddNonOwnAppointment: true };
const own = { ...both, canAddNonOwnAppointment: false };
const none = { canAddOwnAppointment: false, canAddNonOwnAppointment: false };
const [patient, chair, doctor] = [
  { patient_profile_id: 'p' },
  { assigned_chair_id: 'c' },
  { assigned_organization_member_id: 'viewer' },
];

// A colleague as doctor is dropped without the right to add for others, but the patient stays. Two
// patients, a lone null and an empty list each prefill nothing.
it.each([
  [['p'], ['c'], ['viewer'], both, { ...patient, ...chair, ...doctor }],
  [['p'], null, ['viewer'], own, { ...patient, ...doctor }],
  [['p'], null, ['colleague'], own, patient],
  [['p', 'q'], [null], [], both, {}],
  [['p'], ['c'], ['viewer'], none, {}],
])(
  'prefills a new appointment while the calendar shows the patients %j, chairs %j and doctors %j',
  (patientIds, chairIds, memberIds, rights, prefill) => {
    expect(appointmentPrefillFromFilters({ patientIds, chairIds, memberIds }, 'viewer', rights)).toEqual(prefill);
  },
);
