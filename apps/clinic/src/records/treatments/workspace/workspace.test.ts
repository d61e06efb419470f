/*
 * Checks how the focus functions change the shared workspace state, both called directly and
 * through the functions that also open the sidebar. Each case starts from the same treatment and
 * patient, performs one action and compares the whole state, so a field changed by mistake fails
 * too.
 */
import { beforeEach, expect, it } from 'vitest';
import { miniAppSidebarLayout$ } from '#/components/miniApps/miniAppSidebar';
import {
  calendarWorkspace$,
  clearWorkspaceFocus,
  focusPatient,
  focusTreatment,
  revealAppointment,
} from './calendarWorkspace';
import { openPatientInMiniApp, openTreatmentInMiniApp, revealPatientForAppointment } from './openInMiniApp';

// Clearing first also drops the appointment and date left by the previous case.
beforeEach(() => {
  clearWorkspaceFocus();
  focusTreatment('crown', 'samer');
});

const DAY = new Date(2026, 11, 22);

it.each<[string, () => void, (string | Date | null)[]]>([
  ['keeps the treatment of the same patient', () => focusPatient('samer'), ['samer', 'crown', null, null]],
  ['clears the treatment when another patient is focused', () => focusPatient('lina'), ['lina', null, null, null]],
  ['returns from a treatment to its patient', () => focusTreatment(null), ['samer', null, null, null]],
  ['shows another treatment of the patient', () => focusTreatment('filling'), ['samer', 'filling', null, null]],
  ['opens a patient without a treatment', () => openPatientInMiniApp('samer'), ['samer', null, null, null]],
  ['opens a treatment', () => openTreatmentInMiniApp('bridge', 'lina'), ['lina', 'bridge', null, null]],
  ['shows the patient of an appointment', () => revealPatientForAppointment('lina', 'a'), ['lina', null, 'a', null]],
  [
    'keeps the date if only an appointment is given',
    () => {
      revealAppointment('a', DAY);
      revealAppointment('b');
    },
    ['samer', 'crown', 'b', DAY],
  ],
])('%s', (_, act, expected) => {
  act();
  // The values come in the order in which the workspace declares its fields: patient, treatment,
  // appointment, date. Reordering those fields breaks every expected row.
  expect(Object.values(calendarWorkspace$.peek())).toEqual(expected);
});

it('opens the sidebar with the patients', () => {
  openPatientInMiniApp('samer');
  expect(miniAppSidebarLayout$.peek()).toMatchObject({ open: true, activeKey: 'patients' });
});
