/*
 * Checks permissions from their stored form to the claims made of them: parsing roles, resolving
 * defaults with overrides and the second factor, locking a clinic that is due for deletion, and
 * building and measuring claims. Most cases name a permission as "resource.action" and split it at
 * the dot. `resolve` runs the real resolver for one member of one clinic, so these tests depend on
 * the actual role defaults and fail when those change.
 */
import { describe, expect, it, vi } from 'vitest';
import { buildSyncRuleClaims, checkPermissionsClaimSize } from './permissions/syncRuleClaims.ts';
import {
  allPermissions,
  isLockedByOrg,
  isMutatingPermission,
  type MfaState,
  orgLockFromDeletionSchedule,
  parseRoles,
  permissionPayloadFromRows,
  READ_EQUIVALENT,
  ROLE_DEFAULTS,
  resolvePermissions,
} from './permissions.ts';

/**
 * Resolves one membership in the organization "clinic" and returns a lookup by "resource.action".
 * An override applies to that clinic unless its third element names another, which is how a denial
 * elsewhere is tested. The default session has no second factor enabled.
 */
const resolve = (
  roles: string[],
  overrides: [permission: string, effect: string, organization?: string][] = [],
  mfaState: MfaState = { enabled: false, aal: 'aal1' },
) => {
  const resolved = resolvePermissions({
    memberships: [{ organization_id: 'clinic', user_organization_association_id: 'member', roles }],
    overrides: overrides.map(([permission, effect, organization_id = 'clinic']) => {
      const [on = '', action = ''] = permission.split('.');
      return { organization_id, on, action, effect };
    }),
    mfaState,
  });
  return (permission: string) => {
    const [on = '', action = ''] = permission.split('.');
    // The optional steps give undefined for a resource or action that the resolver left out, which
    // differs from a false it wrote itself.
    return resolved.byOrg.clinic?.[on]?.[action];
  };
};

describe('what a member may do', () => {
  // A denial wins whether it comes before or after a grant of the same pair. A missing second
  // factor wins even over an explicit grant to an owner, but takes away patients and not chairs.
  it.each<[string, ReturnType<typeof resolve>, string, boolean]>([
    ['a granted pair', resolve(['assistant'], [['insights.view', 'allow']]), 'insights.view', true],
    ['a denied pair', resolve(['doctor'], [['patients.view', 'deny']]), 'patients.view', false],
    [
      'a denial before a grant',
      resolve(
        ['doctor'],
        [
          ['chairs.add', 'deny'],
          ['chairs.add', 'allow'],
        ],
      ),
      'chairs.add',
      false,
    ],
    [
      'a denial after a grant',
      resolve(
        ['doctor'],
        [
          ['chairs.add', 'allow'],
          ['chairs.add', 'deny'],
        ],
      ),
      'chairs.add',
      false,
    ],
    ['a denial in another clinic', resolve(['doctor'], [['patients.view', 'deny', 'other']]), 'patients.view', true],
    [
      'patients without the second factor',
      resolve(['owner'], [['patients.view', 'allow']], { enabled: true, aal: 'aal1' }),
      'patients.view',
      false,
    ],
    ['chairs without the second factor', resolve(['owner'], [], { enabled: true, aal: 'aal1' }), 'chairs.read', true],
    ['patients with it', resolve(['owner'], [], { enabled: true, aal: 'aal2' }), 'patients.view', true],
  ])('%s', (_, may, permission, expected) => {
    // `toBe(false)` demands that the resolver writes false itself: a pair it left out would be
    // undefined and fail.
    expect(may(permission)).toBe(expected);
  });

  // Reading all expenses is made up of two sides, one's own and those of others. An override of
  // the whole reaches both, and one for a side then corrects it. With the whole denied and the own
  // side allowed, the result is true, true, false: the permission for the whole stays true as long
  // as one side is left.
  it.each<[string, [string, string][], [all: boolean, own: boolean, others: boolean]]>([
    ['the whole', [['org_expenses.read', 'allow']], [true, true, true]],
    [
      'the whole without one side',
      [
        ['org_expenses.read', 'allow'],
        ['non_own_org_expenses.read', 'deny'],
      ],
      [true, true, false],
    ],
    [
      'one side of what is denied',
      [
        ['org_expenses.read', 'deny'],
        ['own_org_expenses.read', 'allow'],
      ],
      [true, true, false],
    ],
    ['nothing', [], [false, false, false]],
  ])('reading of the expenses: %s', (_, overrides, expected) => {
    const may = resolve(['assistant'], overrides);
    // The order of these three keys is that of the expected tuple: all, own, others.
    expect(['org_expenses.read', 'own_org_expenses.read', 'non_own_org_expenses.read'].map(may)).toEqual(expected);
  });

  it('passes over a role that it does not know, and says so', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    // The stray brace makes "{owner" an unknown role. The doctor's defaults must still apply, so
    // one bad entry doesn't cost a member the other roles.
    expect(resolve(['doctor', '{owner'])('own_treatments.add')).toBe(true);
    expect(warn).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('"{owner"'));
    warn.mockRestore();
  });
});

// Guards the role defaults themselves: a role that may change a resource without reading it would
// edit blindly. The failure message lists the offending pairs, since `blind` is compared with an
// empty list.
it.each(Object.entries(ROLE_DEFAULTS))('whoever may change something as %s may read it', (_, granted) => {
  const has = (on: string, action: string | undefined) =>
    granted.some((pair) => pair.on === on && pair.action === action);
  const blind = granted
    .filter((pair) => isMutatingPermission(pair))
    .filter(({ on }) => {
      // The cast lets a resource without an entry be looked up; it then gives undefined, and the
      // pair is passed over.
      const read = READ_EQUIVALENT[on as keyof typeof READ_EQUIVALENT];
      return read && !has(on, read);
    });
  expect(blind).toEqual([]);
});

describe('the deletion of a clinic', () => {
  // Empty or unreadable values mean no lock, but the number 0 is a valid time and must not be
  // taken for empty. The offset counts: 10:00 at +03 equals 07:00 UTC. A date alone means midnight
  // UTC, seven hours earlier, which is 25200000 ms less.
  it.each([
    [null, undefined],
    ['', undefined],
    ['soon', undefined],
    [0, 0],
    ['2025-06-01 10:00:00+03', 1748761200000],
    ['2025-06-01T07:00:00Z', 1748761200000],
    ['2025-06-01', 1748736000000],
    [new Date(5), 5],
  ])('stored as %j is scheduled for %j', (stored, scheduledFor) => {
    expect(orgLockFromDeletionSchedule(stored)?.scheduledFor).toBe(scheduledFor);
  });

  // The lock goes by the pair and not by the resource: members can still be written but not
  // deleted. Viewing stays possible.
  it.each([
    ['team_members.write', false],
    ['team_members.delete', true],
    ['own_appointments.cancel_or_restore', false],
    ['patients.view', false],
    ['patients.edit', true],
  ])('locks %s: %s', (permission, isLocked) => {
    const [on = '', action = ''] = permission.split('.');
    expect(isLockedByOrg(orgLockFromDeletionSchedule(0), { on, action })).toBe(isLocked);
    // Without a lock the same pair must be free, which shows that the lock alone decides.
    expect(isLockedByOrg(undefined, { on, action })).toBe(false);
  });
});

// There is one row for each granted pair, with the membership repeated in it. A clinic without
// grants still has a row, whose resource and action are null.
it("reads the signed-in user's permissions from the synced rows", () => {
  const row = { organization_id: 'a', uoa_id: 'm', roles: '["doctor"]', deletion_scheduled_for: null };
  const rows = [
    { ...row, resource: 'patients', action: 'view' },
    { ...row, resource: 'patients', action: 'add' },
    { ...row, organization_id: 'b', deletion_scheduled_for: '2025-06-01', resource: null, action: null },
  ];
  // Clinic "b" must appear with an empty object, so that a membership without permissions differs
  // from no membership. Only "b" has a lock, as the date of "a" is null.
  expect(permissionPayloadFromRows(rows, 'user')).toEqual({
    byOrg: { a: { patients: { view: true, add: true } }, b: {} },
    memberByOrg: { a: 'm', b: 'm' },
    rolesByOrg: { a: ['doctor'], b: ['doctor'] },
    orgLockByOrg: { b: { code: 'pending_deletion', scheduledFor: 1748736000000 } },
  });
  // No rows or no user gives undefined and not an empty payload, so callers can tell "nothing
  // known" from "nothing allowed".
  expect(permissionPayloadFromRows([], 'user')).toBeUndefined();
  expect(permissionPayloadFromRows(rows, null)).toBeUndefined();
});

// Roles may come as JSON, as a Postgres array literal or separated by commas. Entries that aren't
// text and blank ones are dropped. A broken "[owner" is kept as it stands, and so becomes a role
// that nobody has heard of.
it.each([
  [null, []],
  ['  ', []],
  ['{}', []],
  ['["owner", 7, "doctor"]', ['owner', 'doctor']],
  ['{owner,"doctor"}', ['owner', 'doctor']],
  ['owner, ,doctor', ['owner', 'doctor']],
  ['[owner', ['[owner']],
])('the stored roles %j are %j', (stored, roles) => {
  expect(parseRoles(stored)).toEqual(roles);
});

it("lists the clinics of each permission, and the user's own memberships apart from their colleagues'", () => {
  const resolved = resolvePermissions({
    memberships: ['a', 'b'].map((id) => ({
      organization_id: id,
      user_organization_association_id: `m-${id}`,
      roles: [id === 'a' ? 'owner' : 'assistant'],
    })),
    overrides: [],
    mfaState: { enabled: false, aal: 'aal2' },
  });
  // Membership "m-b" is missing from this list on purpose: the expected own ids hold just "m-a",
  // so they follow this list and not the resolved memberships.
  const allOrgUoas = [
    { id: 'm-a', user_id: 'me' },
    { id: 'm-c', user_id: 'other' },
  ];
  const claims = buildSyncRuleClaims({ resolved, allOrgUoas, subjectUserId: 'me' });
  expect(claims).toMatchObject({
    my_uoa_ids: ['m-a'],
    colleague_uoa_ids: ['m-c'],
    patients_view_orgs: ['a', 'b'],
    insights_view_orgs: ['a'],
  });
  // One claim for each permission, even if no clinic grants it, and two more for the lists of
  // memberships.
  expect(Object.keys(claims)).toHaveLength(allPermissions.length + 2);
});

// The limit itself is still accepted: 6144 bytes give no warning, one more gives the first.
it.each([
  [6144, 0],
  [6145, 1],
])('claims of %i bytes warn %i times', (bytes, times) => {
  const warn = vi.fn();
  // The empty frame {"a":""} takes 8 bytes. For 6145 that leaves 6137: 3068 Arabic letters of two
  // bytes and one "x" for the odd byte. Counting characters instead of bytes would come to about
  // half.
  const frame = JSON.stringify({ a: '' }).length;
  // Two bytes a letter.
  const text = 'س'.repeat(Math.floor((bytes - frame) / 2)) + 'x'.repeat((bytes - frame) % 2);
  // Both objects have the key `a`. The size matches only if the second replaces the first before
  // measuring.
  expect(checkPermissionsClaimSize({ a: 'replaced' }, { a: text }, warn)).toBe(bytes);
  expect(warn).toHaveBeenCalledTimes(times);
});
