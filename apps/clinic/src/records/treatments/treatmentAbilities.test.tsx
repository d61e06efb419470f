/*
 * Runs the treatment permission hooks with a real PermissionChecker and a test database, so
 * results follow from granted permission names, the member id and the doctor stored on a
 * treatment. Before a test, a new database with two treatments is wrapped in a partial system and
 * put into the mocked `system$`. `as` then builds a checker from permission names and renders a
 * hook beneath the providers. The tests share `currentStatus`, `opened` and `checker`, so they
 * depend on the setup and teardown around them.
 */
import { ObservableHint } from '@legendapp/state';
import { type Ability, PermissionChecker, permissionOf, type ResourceMap } from '@quorvelane/domain/permissions';
import { cleanup, renderHook, waitFor } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { LiveSystem } from '#/library/data/LiveQuery';
import { SystemProvider } from '#/library/data/liveQueries';
import type { PowerSyncSystem } from '#/library/data/PowerSyncSystem';
import { system$ } from '#/library/data/system';
import { AbilityCheckerProvider } from '#/library/permissions/abilityChecker';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { openTestDatabase } from '#test/openTestDatabase';
import { useGateAbility, useTreatmentTransactionAbility, useTreatmentTransactionGates } from './transactionGates';
import {
  labWorkAbilities,
  patientDocumentAbilities,
  useCanEditTreatmentFinancials,
  useIsOwnTreatment,
  useTreatmentFinancialsVisible,
} from './treatmentAbilities';

// Vitest moves this call above the imports, so the factory has to import `observable` itself. The
// value stays null until `beforeEach` sets a system.
vi.mock('#/library/data/system', async () => {
  const { observable } = await import('@legendapp/state');
  return { system$: observable(null) };
});

/**
 * The system holds a reference to this one object, so a test changes `completeRights` in place
 * instead of replacing the object. Null does not hold back others' prices: the `read_extra` row of
 * the first test passes with it.
 */
const currentStatus = { completeRights: null as string[] | null };
let opened: Awaited<ReturnType<typeof openTestDatabase>>;
// 'me' is the default member id in `as`, so 'mine' is the user's own treatment and 'theirs' is
// another doctor's.
beforeEach(async () => {
  opened = await openTestDatabase();
  await opened.db
    .insertInto('treatments')
    .values([
      { id: 'mine', assigned_organization_member_id: 'me' },
      { id: 'theirs', assigned_organization_member_id: 'omar' },
    ] as never)
    .execute();
  // Reports a result once, straight away, and never again, so a query sees the rows inserted above
  // but no later change.
  const watch: LiveSystem['watch'] = async (_sql, _parameters, { onResult }) => onResult();
  const system = { ...opened, dialect: 'sqlite3', watch, currentStatus, listenToStatusChange: () => {} };
  // The opaque hint makes Legend-State keep the system as one plain value instead of tracking the
  // properties inside it.
  system$.set(ObservableHint.opaque(system as unknown as PowerSyncSystem));
});
// Rendered hooks are unmounted before the database closes, so none of them queries a closed
// database. The rights go back to null because `currentStatus` outlives the test.
afterEach(async () => {
  cleanup();
  currentStatus.completeRights = null;
  await opened.powersync.close();
});

let checker: PermissionChecker;
/**
 * `useState` keeps the checker from the first render. `as` reassigns the variable on each call,
 * and a tree rendered earlier would otherwise change its user when it renders again.
 */
const Around = ({ children }: { children: ReactNode }) => (
  <SystemProvider>
    <PermissionCheckerContext.Provider value={useState(checker)[0]}>
      <AbilityCheckerProvider>{children}</AbilityCheckerProvider>
    </PermissionCheckerContext.Provider>
  </SystemProvider>
);

/** Renders the hook for a user with these permissions. */
const as = <Value,>(granted: string[], hook: () => Value, memberId: string | null = 'me') => {
  // Spreading the earlier actions lets one resource hold several: 'own_treatments.read' and
  // 'own_treatments.add' end up together under `own_treatments`, where plain assignment would keep
  // just the last.
  const resolved: ResourceMap = {};
  for (const { on, action } of granted.map(permissionOf)) resolved[on] = { ...resolved[on], [action]: true };
  // A null member id becomes an empty string, which stands for a user without a membership.
  const member = { userId: 'user', orgId: 'clinic', memberId: memberId ?? '', resolved, roles: [], orgLock: null };
  checker = new PermissionChecker(member);
  return renderHook(hook, { wrapper: Around }).result;
};
/**
 * Gives abilities the same 'resource.action' form that `as` takes, so expectations read like
 * grants.
 */
const named = (abilities: readonly Ability[]) => abilities.map(({ on, action }) => `${on}.${action}`);

// `read_basic` on others' treatments does not reveal their prices, `read_extra` does. In the last
// row the user has no membership, so even the treatment of 'me' is not their own.
it.each<[string[], string | null, boolean, boolean]>([
  [['own_treatments.read'], 'me', true, false],
  [['own_treatments.read', 'non_own_treatments.read_basic'], 'me', true, false],
  [['non_own_treatments.read_extra'], 'me', false, true],
  [['own_treatments.read'], null, false, false],
])('with %j, member %s sees own prices: %s, those of others: %s', (granted, member, own, others) => {
  const sees = (doctor?: string) => as(granted, () => useTreatmentFinancialsVisible(doctor), member).current;
  // The third call passes no doctor: an unassigned treatment follows the rule for others'
  // treatments.
  expect([sees('me'), sees('omar'), sees()]).toEqual([own, others, others]);
});

it('shows others’ prices only once their treatments were synced again after a new permission', () => {
  const may = ['own_treatments.read', 'non_own_treatments.read_basic', 'non_own_treatments.read_extra'];
  const sees = (doctor: string) => as(may, () => useTreatmentFinancialsVisible(doctor)).current;
  // An entry is the organization id, a space and the permission. The hook checks just the
  // `read_extra` entry for others' prices, so the `read_basic` entry does not reveal them.
  currentStatus.completeRights = ['clinic own_treatments.read', 'clinic non_own_treatments.read_basic'];
  expect([sees('me'), sees('omar')]).toEqual([true, false]);
  // Changes the array in place. The next `sees` renders a new tree, which reads the longer list.
  currentStatus.completeRights.push('clinic non_own_treatments.read_extra');
  expect(sees('omar')).toBe(true);
});

it('prices can be edited only with the permission for both the old and the new doctor', () => {
  const mayEdit = (...granted: string[]) => as(granted, useCanEditTreatmentFinancials).current;
  const own = mayEdit('own_treatments.edit_financials');
  // Every doctor passed must be allowed: 'me' gives true and 'omar' false, so the pair gives
  // false. Null counts as another doctor, and with no doctor at all `every` on an empty list gives
  // true.
  expect([own('me'), own('me', 'omar'), own(null), own()]).toEqual([true, false, false, true]);
  expect(mayEdit('own_treatments.edit_financials', 'non_own_treatments.edit_financials')('me', 'omar')).toBe(true);
});

it('returns the abilities needed for a treatment’s lab work and documents', () => {
  // Adding lab work needs two treatment permissions, one for the new entry and one for writing its
  // fields.
  expect(named(labWorkAbilities(true).add)).toEqual(['lab_work.add', 'own_treatments.add', 'own_treatments.write']);
  expect(named(labWorkAbilities(false).edit)).toEqual(['lab_work.edit', 'non_own_treatments.edit']);
  expect(named(patientDocumentAbilities(true).rename)).toEqual(['patients.edit', 'own_treatments.write']);
  expect(named(patientDocumentAbilities(false).delete)).toEqual(['patients.edit', 'non_own_treatments.delete']);
  // Null means a document without a treatment, so no treatment permission is added.
  expect(named(patientDocumentAbilities(null).upload)).toEqual(['patients.edit']);
});

it('tells whether a treatment is the user’s own, and the ability needed for its payments', async () => {
  // The doctor is read asynchronously, so the hook first returns false and the test has to wait
  // for true.
  const own = as([], () => useIsOwnTreatment('mine'));
  await waitFor(() => expect(own.current).toBe(true));
  expect(as([], () => useIsOwnTreatment(null)).current).toBe(false);

  const mine = as([], () => useTreatmentTransactionAbility('mine', 'write'));
  // Checked without waiting: until the doctor has loaded, the treatment counts as another's and
  // the ability is the one for others' transactions.
  expect(mine.current).toEqual({ on: 'non_own_transactions', action: 'write' });
  await waitFor(() => expect(mine.current).toEqual({ on: 'own_transactions', action: 'write' }));
  expect(as([], () => useTreatmentTransactionAbility(undefined, 'delete')).current).toEqual({
    on: 'transactions',
    action: 'delete_any',
  });
});

it('allows payments only for treatments that the permissions cover', () => {
  const granted = ['own_transactions.add', 'non_own_transactions.delete'];
  const { canAddFor, canEditFor, canDeleteFor } = as(granted, useTreatmentTransactionGates).current;
  // A null doctor is treated like another doctor, and adding is granted for own treatments alone.
  expect([canAddFor('me'), canAddFor('omar'), canAddFor(null)]).toEqual([true, false, false]);
  expect([canEditFor('me'), canDeleteFor('me'), canDeleteFor('omar')]).toEqual([false, false, true]);
  // Without a membership 'me' is another doctor too, so the grant for own transactions does not
  // apply.
  expect(as(granted, useTreatmentTransactionGates, null).current.canAddFor('me')).toBe(false);
});

it('picks the first ability that the user lacks', () => {
  const { add } = labWorkAbilities(false);
  const gate = (...granted: string[]) => named([as(granted, () => useGateAbility(add)).current]);
  // `lab_work.add` is skipped although it is not granted by name, so the checker allows it here.
  // The next in the list, adding to others' treatments, is lacking and is returned.
  expect(gate('own_treatments.add', 'non_own_treatments.edit')).toEqual(['non_own_treatments.add']);
  // The first in the list is returned both when it is lacking itself and when nothing is lacking.
  expect(gate('non_own_treatments.add', 'non_own_treatments.edit')).toEqual(['lab_work.add']);
});
