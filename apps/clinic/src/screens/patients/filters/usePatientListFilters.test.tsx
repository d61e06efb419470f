/*
 * Exercises `usePatientListFilters` while the address, the remembered filters, the clinic and the
 * member's rights change around it. `place$` plays the router: the mocked `expo-router` hooks read
 * path and parameters from it, `go` navigates, and `setParams` takes what the hook writes into the
 * address. `Clinic` wraps the hook in its providers, and `Phone` also unmounts it away from the
 * list. `member` and `clinicId` are read while rendering, so a test sets them before `open`.
 */
import { observable } from '@legendapp/state';
import { useValue } from '@legendapp/state/react';
import { PermissionChecker, permissionOf, resolvePermissions } from '@quorvelane/domain/permissions';
import { cleanup, act as perform, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TwoPanelProvider } from '#/components/panels/TwoPanelProvider';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import { defaultParams, type PatientFilters } from '#/records/patients/list/patientFilters';
import { patientListFilters$ } from './patientListFilters';
import { usePatientListFilters } from './usePatientListFilters';

/** React's `act`, which also runs all timers that `work` starts. */
const act = (work: () => void) => {
  // Two separate calls: the effects that start the timers run when the first one ends, so only a
  // second one finds them.
  perform(work);
  perform(() => void vi.runAllTimers());
};

type Params = Record<string, string | undefined>;
const LIST = '/patients';
const place$ = observable<{ path: string; params: Params }>({ path: LIST, params: {} });
const go = (path: string, params: Params = {}) => act(() => place$.set({ path, params }));
const setParams = (changed: Params) => {
  // Merges like the router does, and drops what is undefined: the hook clears a filter by passing
  // its key as undefined.
  const params = Object.entries({ ...place$.peek().params, ...changed }).filter(([, text]) => text !== undefined);
  place$.params.set(Object.fromEntries(params));
};
const address = () => place$.peek().params;

// Vitest hoists this above the declarations, so `place$` and `setParams` may only be used inside
// the hooks. `setParams` must remain one function, as an effect depends on it.
vi.mock('expo-router', () => ({
  useGlobalSearchParams: () => useValue(place$).params,
  usePathname: () => useValue(place$).path,
  useSegments: () => [],
  useRouter: () => ({ setParams }),
}));

/** Somebody with the rights of a role, but for one that was taken away. */
const memberAs = (role: string, denied = '') =>
  PermissionChecker.fromCache(
    resolvePermissions({
      memberships: [{ organization_id: 'a', user_organization_association_id: 'me', roles: [role] }],
      overrides: [{ organization_id: 'a', ...permissionOf(denied), effect: 'deny' }],
      mfaState: { enabled: false, aal: 'aal2' },
    }),
    'me',
    'a',
  );
let member: PermissionChecker;

let clinicId = 'a';
const Clinic = ({ children }: { children: ReactNode }) => (
  <OrganizationProvider value={{ organizationId: clinicId } as OrganizationContextValue}>
    <PermissionCheckerContext.Provider value={member}>
      <TwoPanelProvider config={{ sideOnly: { index: LIST } }}>{children}</TwoPanelProvider>
    </PermissionCheckerContext.Provider>
  </OrganizationProvider>
);
/**
 * `Clinic` stays mounted around the missing list, so that `TwoPanelProvider` lives on while the
 * hook's own state is lost.
 */
const Phone = ({ children }: { children: ReactNode }) => (
  <Clinic>{useValue(place$).path === LIST ? children : null}</Clinic>
);
const open = (options: Parameters<typeof usePatientListFilters>[0] = { mode: 'address', isRemembering: true }) =>
  renderHook(() => usePatientListFilters(options), { wrapper: Clinic }).result;

beforeEach(() => {
  vi.useFakeTimers();
  clinicId = 'a';
  member = memberAs('owner');
  place$.set({ path: LIST, params: {} });
  // The store belongs to the module and outlives a test. A null `clinicId` lets doctors and labels
  // through for any clinic.
  patientListFilters$.set({ ...defaultParams(), clinicId: null });
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

it('adds up the changes of one press, in the address and in what is remembered', () => {
  const list = open();
  // All calls come from the same render, so they only add up if each one starts from the result of
  // the one before.
  act(() => {
    list.current.toggleFilter('overdue');
    list.current.setAppointmentDateFilter('today');
    list.current.setAppointmentDateFilter('nextWeek');
    list.current.setGenderFilter(['f']);
    // An empty list of doctors has to leave no key behind in the filters.
    list.current.setSelectedFilters((filters) => list.current.mutateMembersFilter(filters, []));
  });
  expect(list.current.selectedFilters).toEqual({ overdue: true, nextWeek: true, gender: ['f'] });
  expect(address()).toEqual({ overdue: 'true', nextWeek: 'true', gender: 'f' });
  // What is remembered names the periods that are off too, here `today`, which `nextWeek`
  // replaced.
  expect(patientListFilters$.peek()).toMatchObject({ overdue: true, today: false, nextWeek: true, gender: ['f'] });
  act(() => list.current.toggleFilter('clear'));
  expect(address()).toEqual({});
  expect(patientListFilters$.peek()).toMatchObject(defaultParams());
});

it('follows the address, as when somebody goes back', () => {
  const list = open();
  go(LIST, { archived: 'true' });
  expect(list.current.selectedFilters).toEqual({ archived: true });
  // The list stayed in front, so an empty address clears it; the kept filters would win only on a
  // return from elsewhere.
  go(LIST);
  expect(list.current.selectedFilters).toEqual({ clear: true });
});

it('keeps the filters beside an open patient, and brings them back to the address', () => {
  const list = open();
  act(() => list.current.toggleFilter('overdue'));
  go('/patients/rana', { tStatus: 'open' });
  expect(list.current.selectedFilters).toEqual({ overdue: true });
  act(() => list.current.toggleFilter('archived'));
  expect(list.current.selectedFilters).toEqual({ overdue: true, archived: true });
  expect(address()).toEqual({ tStatus: 'open' });
  // Beside a patient the hook writes neither the address nor the store, so `archived` is still off
  // there.
  expect(patientListFilters$.peek()).toMatchObject({ overdue: true, archived: false });

  // The same address as when the list was last in front counts as a return, not as a link: the
  // kept `archived` survives and is added.
  go(LIST, { overdue: 'true' });
  expect(address()).toEqual({ overdue: 'true', archived: 'true' });
  go('/patients/rana');
  // This address differs from the last one and asks for a filter, so it replaces what was kept.
  go(LIST, { hasBalance: 'true' });
  expect(list.current.selectedFilters).toEqual({ hasBalance: true });
});

// An empty address restores the remembered filters only if something else was open before the
// list; a redirect from `/` doesn't count as that.
it.each<[string, string, PatientFilters]>([
  ['opens without the filters of another day', LIST, { clear: true }],
  ['opens without them also when the start address redirects to the list', '/', { clear: true }],
  ['restores them behind a patient who was opened first', '/patients/rana', { overdue: true }],
])('%s', (_, start, expected) => {
  patientListFilters$.set({ ...defaultParams(), clinicId: null, overdue: true });
  place$.set({ path: start, params: {} });
  const list = open();
  go(LIST);
  expect(list.current.selectedFilters).toEqual(expected);
  // Once in front, the list remembers what it shows, so opening it without filters also wipes the
  // stored `overdue`.
  expect(patientListFilters$.overdue.peek()).toBe(Boolean(expected.overdue));
});

it('restores the filters of a list that was unmounted for the patient, as on phones', () => {
  patientListFilters$.set({ ...defaultParams(), clinicId: null, overdue: true });
  place$.set({ path: '/patients/rana', params: {} });
  const { result } = renderHook(() => usePatientListFilters({ mode: 'address', isRemembering: true }), {
    wrapper: Phone,
  });
  // The hook first mounts here, so `overdue` can only come from the store.
  go(LIST);
  expect(result.current.selectedFilters).toEqual({ overdue: true });
  expect(address()).toEqual({ overdue: 'true' });
});

// On a computer the hook stays mounted and holds the filters in its state; on a phone it has to
// read them from the store again.
it.each([
  ['on a computer', Clinic],
  ['on a phone', Phone],
])('restores the filters after a visit to another tab: %s', (_, wrapper) => {
  const { result } = renderHook(() => usePatientListFilters({ mode: 'address', isRemembering: true }), { wrapper });
  act(() => result.current.toggleFilter('overdue'));
  go('/appointments', { doctor: 'rana' });
  expect(address()).toEqual({ doctor: 'rana' });
  go(LIST);
  expect(result.current.selectedFilters).toEqual({ overdue: true });
  expect(address()).toEqual({ overdue: 'true' });
  // The second trip shows that a cleared list stays cleared and `overdue` doesn't return.
  act(() => result.current.toggleFilter('clear'));
  go('/appointments');
  go(LIST);
  expect(result.current.selectedFilters).toEqual({ clear: true });
});

it('drops the doctors and labels of one clinic in another', () => {
  const label = '0b8f5a3e-3f0e-4c1b-9d55-6a1f6f2f6c01';
  const list = open();
  act(() => list.current.setLabelFilter([label]));
  act(() => list.current.setArchivedFilter(true));
  cleanup();
  // The address and the store still hold the label of clinic `a` when the list opens in `b`.
  clinicId = 'b';
  expect(open().current.selectedFilters).toEqual({ archived: true });
  // `open` runs no timers, so this empty step lets the deferred write take the label out of the
  // address.
  act(() => {});
  expect(address()).toEqual({ archived: 'true' });
  expect(open({ mode: 'stored' }).current.selectedFilters).toEqual({ archived: true });
});

it('keeps the filters of an embedded list out of the address', () => {
  const list = open({ mode: 'stored' });
  act(() => {
    list.current.setAgeRangeFilter({ min: 3, max: 9 });
    list.current.setAgeBandsFilter(['teens']);
    // Ignored, because `gender` holds values and can't simply be switched on; the expected filters
    // therefore lack it.
    list.current.toggleFilter('gender');
  });
  expect(list.current.selectedFilters).toEqual({ ageRange: { min: 3, max: 9 }, ageBands: ['teens'] });
  expect([list.current.isFilterSelected('ageBands'), list.current.isFilterSelected('labelIds')]).toEqual([true, false]);
  expect(address()).toEqual({});
});

// Each row names the filters left of the four in the address. Taking `own_transactions.read` from
// a doctor, for example, also removes `overdue`.
it.each<[string, string, (keyof PatientFilters)[]]>([
  ['owner', '', ['treatmentCompleted', 'overdue', 'hasBalance', 'labelIds']],
  ['doctor', '', ['treatmentCompleted', 'overdue', 'labelIds']],
  ['doctor', 'own_transactions.read', ['treatmentCompleted', 'labelIds']],
  ['doctor', 'non_own_treatments.read_basic', ['overdue', 'labelIds']],
  ['assistant', 'non_own_transactions.read', ['treatmentCompleted', 'overdue', 'labelIds']],
  ['assistant', 'patient_labels.view', ['treatmentCompleted', 'overdue', 'hasBalance']],
])('drops filters for which a member lacks the rights: %s without "%s"', (role, denied, expected) => {
  member = memberAs(role, denied);
  const label = '0b8f5a3e-3f0e-4c1b-9d55-6a1f6f2f6c01';
  place$.params.set({ treatmentCompleted: 'true', overdue: 'true', hasBalance: 'true', labelIds: label });
  const list = open();
  // The order counts here, so `expected` follows the order in which the hook returns the filters.
  expect(Object.keys(list.current.selectedFilters)).toEqual(expected);
  // Filters that the member may not use leave the address only with a change, which starts from
  // the usable ones.
  act(() => list.current.setArchivedFilter(true));
  expect(Object.keys(address()).sort()).toEqual([...expected, 'archived'].sort());
});
