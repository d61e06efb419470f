/*
 * Checks that remembered filters stay with their clinic when several browser tabs write them, each
 * tab being a fresh copy of the modules.
 */
import { expect, it, vi } from 'vitest';
import { defaultParams } from '#/records/patients/list/patientFilters';

const KEY_VALUE = '#/device/keyValue';

/** Browser tabs share what the device keeps, and nothing else. */
const openTab = async () => {
  const { openKeyValueStore } = await import('#/device/keyValue');
  vi.resetModules();
  const { openTabStore } = await vi.importActual<typeof import('#/device/keyValue')>(KEY_VALUE);
  // The next call imports this mock and hands on the same `openKeyValueStore`, while
  // `openTabStore` is new for each tab.
  vi.doMock(KEY_VALUE, () => ({ openKeyValueStore, openTabStore }));
  return import('./patientListFilters');
};

it("never filters a clinic's list by another clinic's doctors, whichever tab stored them", async () => {
  // Opened one after the other, since each call resets the modules.
  const [jasmine, light] = [await openTab(), await openTab()];
  jasmine.rememberListFilters('jasmine', defaultParams());
  light.rememberListFilters('light', defaultParams());
  jasmine.rememberListFilters('jasmine', { ...defaultParams(), archived: true, assignedToMemberIds: ['samer'] });
  const { readListFilters } = await openTab();
  // `archived` carries over to the other clinic; the doctor doesn't.
  expect(readListFilters('light')).toEqual({ ...defaultParams(), archived: true });
  expect(readListFilters('jasmine').assignedToMemberIds).toEqual(['samer']);
});
