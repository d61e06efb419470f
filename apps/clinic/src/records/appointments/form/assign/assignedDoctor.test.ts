/*
 * Checks which doctor a form starts with and whether the field for choosing one appears. The
 * doctors are built so that age and ownership disagree: adam has been there longest, but rana is
 * the oldest owner. Each choice starts from one common situation and changes only what its case is
 * about.
 */
import { expect, it } from 'vitest';
import { primaryDoctor, resolveInitialAssignedDoctor, shouldShowAssignedDoctorField } from './assignedDoctor';

const member = (id: string, created_at: string | null, ...roles: string[]) => ({
  id,
  created_at,
  roles: JSON.stringify(roles),
});
const adam = member('adam', '2020-01-01', 'doctor');
const rana = member('rana', '2021-01-01', 'owner', 'doctor');
const omar = member('omar', '2022-01-01', 'owner', 'doctor');
const undated = member('undated', null, 'doctor');

// Sorted by date, the second case reads adam, rana, omar; the first owner in that order wins, so
// rana comes before the older adam.
it.each([
  ['nobody among none', [], undefined],
  ['the oldest owner, though a doctor was there before', [omar, adam, rana], 'rana'],
  ['the oldest doctor where there is no owner', [member('late', '2023-01-01', 'doctor'), adam], 'adam'],
  ['one without a date before all others', [adam, undated], 'undated'],
])('takes as the primary doctor %s', (_case, doctors, expected) => {
  expect(primaryDoctor(doctors)?.id).toBe(expected);
});

type Opened = Parameters<typeof resolveInitialAssignedDoctor>[0];
/**
 * The viewer huda is not among the doctors, so without a treatment's doctor the choice falls to
 * the primary one.
 */
const opened: Opened = {
  isNew: true,
  currentValue: null,
  viewerMemberId: 'huda',
  doctors: [adam, rana],
  canAssignOthers: true,
};
// The checks have an order: a stored appointment gets nobody, then a viewer who may not assign
// others gets themselves, even over a given rana and without being in the list. Only after that do
// a given doctor, the treatment's, the viewer and the primary one count.
it.each<[string, Partial<Opened>, string | undefined]>([
  ['the only doctor, whoever looks', { doctors: [adam], viewerMemberId: null }, 'adam'],
  ['the viewer among several', { viewerMemberId: 'adam' }, 'adam'],
  ['the primary doctor for a receptionist', {}, 'rana'],
  ["the treatment's doctor before the viewer", { viewerMemberId: 'rana', treatmentDoctorId: 'adam' }, 'adam'],
  ['no doctor of a treatment who is not offered', { treatmentDoctorId: 'left' }, 'rana'],
  ['nobody where there are no doctors', { doctors: [] }, undefined],
  ['nobody where a doctor is given already', { currentValue: 'adam' }, undefined],
  ['nobody for a stored appointment without a doctor', { isNew: false }, undefined],
  ['oneself where one may book for nobody else', { canAssignOthers: false, currentValue: 'rana' }, 'huda'],
  [
    'nobody for a stored appointment, even where one may book for nobody else',
    { canAssignOthers: false, isNew: false },
    undefined,
  ],
  [
    'nobody for a viewer who is no member, and may book for nobody else',
    { canAssignOthers: false, viewerMemberId: null },
    undefined,
  ],
])('chooses %s', (_case, difference, expected) => {
  expect(resolveInitialAssignedDoctor({ ...opened, ...difference })).toBe(expected);
});

// The right to choose and at least one doctor are both needed; three doctors do not make up for a
// missing right.
it.each([
  [true, 1, true],
  [true, 0, false],
  [false, 3, false],
])('shows the doctors to who may choose (%s) among %i: %s', (canAssignOthers, count, expected) => {
  expect(shouldShowAssignedDoctorField(canAssignOthers, count)).toBe(expected);
});
