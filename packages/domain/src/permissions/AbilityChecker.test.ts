/*
 * Checks the answers of `AbilityChecker` and of the `PermissionChecker` beneath it. The first half
 * builds checkers by hand with `holding`, so that a case depends on the listed grants and not on
 * role defaults. The second half goes through `PermissionChecker.fromDb` with faked queries, and
 * there the real defaults of the roles apply.
 */
import { describe, expect, it } from 'vitest';
import {
  AbilityChecker,
  type AbilityReason,
  areResultsEqual,
  ConnectivityChecker,
  type OrgLock,
  PermissionChecker,
  permissionOf,
  type SyncScope,
} from '../permissions.ts';

/**
 * A store whose value stays the same: subscribing does nothing and returns an unsubscribe that
 * does nothing either.
 */
const always = (value: boolean) => ({ get: () => value, subscribe: () => () => {} });
const offline = new ConnectivityChecker({ isOffline: always(true), syncCompleteFor: () => always(false) });

/**
 * A checker that holds exactly the given "resource.action" keys. The role "doctor" adds nothing,
 * because `resolved` is passed in ready-made.
 */
const holding = (granted: string[], orgLock: OrgLock | null = null) => {
  const resolved: Record<string, Record<string, boolean>> = {};
  // Spreading what is already there keeps earlier actions of the same resource; spreading
  // undefined for a new one is harmless.
  for (const { on, action } of granted.map(permissionOf)) resolved[on] = { ...resolved[on], [action]: true };
  return new PermissionChecker({ userId: 'u', orgId: 'o', memberId: 'm', roles: ['doctor'], resolved, orgLock });
};
const lock: OrgLock = { code: 'pending_deletion', scheduledFor: 5 };
/**
 * Archiving is exempt because the same action has to remain possible on a record that is already
 * archived.
 */
const archived = {
  code: 'patient_archived',
  exempt: [{ on: 'patients', action: 'archive' }],
};

const denied = (key: string): AbilityReason => ({ type: 'permission', code: 'denied', ...permissionOf(key) });

describe('what can be done here and now', () => {
  const nothing = holding([]);
  // The reasons show the order of the checks. An unknown ability is refused before the lock is
  // looked at, the lock hides a read-only record, and that hides a missing permission. Permission
  // and connectivity are reported together. A denial names the permission behind the ability:
  // `scheduled_backups.run` is refused for want of `org_backups.read`.
  it.each<[string, string, ConstructorParameters<typeof AbilityChecker>[0], AbilityReason[]]>([
    [
      'unknown to anybody',
      'patients.fly',
      { permission: holding([], lock), connectivity: null },
      [denied('patients.fly')],
    ],
    [
      'locked, whatever else is missing',
      'team_members.disable',
      { permission: holding([], lock), connectivity: offline, readOnlyScope: archived },
      [{ type: 'org_state', ...lock }],
    ],
    [
      'cancelled in a locked clinic',
      'own_appointments.cancel_or_restore',
      { permission: holding(['own_appointments.cancel_or_restore'], lock), connectivity: null },
      [],
    ],
    [
      'invited to a locked clinic',
      'team_members.invite_admin',
      { permission: holding(['team_members.add'], lock), connectivity: null },
      [],
    ],
    [
      'read in a locked clinic',
      'patients.view',
      { permission: holding(['patients.view'], lock), connectivity: null },
      [],
    ],
    [
      'archived',
      'patients.edit',
      { permission: nothing, connectivity: null, readOnlyScope: archived },
      [{ type: 'record_state', code: 'patient_archived' }],
    ],
    [
      'exempt in an archived record',
      'patients.archive',
      { permission: nothing, connectivity: null, readOnlyScope: archived },
      [denied('patients.archive')],
    ],
    [
      'neither permitted nor online',
      'scheduled_backups.run',
      { permission: nothing, connectivity: offline },
      [denied('org_backups.read'), { type: 'connectivity', code: 'offline' }],
    ],
    [
      "in nobody's clinic",
      'treatments.read_any',
      { permission: null, connectivity: null },
      [{ type: 'permission', code: 'not_a_member', on: 'own_treatments', action: 'read' }],
    ],
  ])('%s', (_, ability, inputs, reasons) => {
    const result = new AbilityChecker(inputs).check(permissionOf(ability));
    // `ok` has to agree with the list: it is true exactly when there are no reasons.
    expect(result).toEqual({ ok: reasons.length === 0, reasons });
  });
});

it('knows two answers that say the same from two that do not', () => {
  const syncing = (scope: SyncScope): AbilityReason => ({ type: 'connectivity', code: 'sync_in_progress', scope });
  // Neighbours differ in a single detail, such as the action, the time or the priority. The last
  // two share the name "a" and differ in the kind of scope.
  const answers: AbilityReason[] = [
    denied('patients.view'),
    denied('patients.add'),
    { type: 'org_state', code: 'pending_deletion', scheduledFor: 1 },
    { type: 'org_state', code: 'pending_deletion', scheduledFor: 2 },
    { type: 'connectivity', code: 'offline' },
    syncing({ kind: 'priority', priority: 1 }),
    syncing({ kind: 'priority', priority: 2 }),
    syncing({ kind: 'bucket', name: 'a' }),
    syncing({ kind: 'stream', name: 'a' }),
  ];
  // The copy of `b` makes sure that contents are compared: comparing by identity would fail even
  // for equal answers.
  const isSame = (a: AbilityReason, b: AbilityReason) =>
    areResultsEqual({ ok: false, reasons: [a] }, { ok: false, reasons: [{ ...b }] });
  // Each of the nine answers is held against all nine and must match just itself, which covers
  // false matches and missed ones at once.
  expect(answers.map((a) => answers.filter((b) => isSame(a, b)))).toEqual(answers.map((a) => [a]));
});

/** A member of a clinic that is due for deletion. */
const readMember = (roles: string[], overrides: object[] = []) =>
  PermissionChecker.fromDb(
    {
      // The deletion date puts a lock on whatever checker is read from this row.
      membershipsForUser: async () => [
        {
          organization_id: 'o',
          user_organization_association_id: 'm',
          roles,
          organization_deletion_scheduled_for: '2026-03-01',
        },
      ],
      overridesForUser: async () => overrides as never,
    },
    'u',
    'o',
  );

it('lets members give only permissions that they hold, and only an owner the right to give any', async () => {
  // The owner and the admin get the same denial for labs, so that their answers differ by role
  // alone. The admin is also granted the right to write permissions.
  const [admin, owner, doctor] = await Promise.all([
    readMember(
      ['admin'],
      [
        { organization_id: 'o', on: 'labs', action: 'view', effect: 'deny' },
        { organization_id: 'o', on: 'team_member_permissions', action: 'write', effect: 'allow' },
      ],
    ),
    readMember(['owner'], [{ organization_id: 'o', on: 'labs', action: 'view', effect: 'deny' }]),
    readMember(['doctor']),
  ]);
  // One row for each key, with the columns owner, admin, doctor; the destructuring above has the
  // admin first.
  const answers = ['patients.view', 'labs.view', 'team_member_permissions.read'].map((key) =>
    [owner, admin, doctor].map((checker) => checker.canOverride(permissionOf(key))),
  );
  // The doctor may view patients but can't pass that on. The denial of labs binds the admin and
  // not the owner. The lock on the clinic stands in nobody's way here.
  expect(answers).toEqual([
    [true, true, false],
    [true, false, false],
    [true, false, false],
  ]);
});

it('says what stands in the way: the clinic’s lock, a missing permission or a missing membership', async () => {
  const doctor = await readMember(['doctor']);
  expect(() => doctor.assert({ on: 'patients', action: 'add' })).toThrow('Organization locked (pending_deletion)');
  // With the lock taken off, the message can be about the missing permission.
  expect(() => doctor.withoutOrgLock().assert({ on: 'wallets', action: 'add' })).toThrow(
    'Permission denied: action=add on=wallets for user=u in org=o',
  );
  // Without a membership no checker comes into being: the promise rejects, instead of giving one
  // that denies everything.
  await expect(
    PermissionChecker.fromDb({ membershipsForUser: async () => [], overridesForUser: async () => [] }, 'u', 'o'),
  ).rejects.toThrow('not a non-disabled member');
});
