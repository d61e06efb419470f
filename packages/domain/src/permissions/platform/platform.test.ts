/*
 * Exercises the permissions of platform operators, from role names and overrides to the answers of
 * a checker. One test calls the resolver directly; most others build a checker through the
 * operator helper, whose loaders return fixed data for the user 'u' in place of a database. The
 * last test compares the step-up keys with the registered permissions.
 */
import { expect, it, vi } from 'vitest';
import {
  ANY_PLATFORM_PERMISSION,
  allPlatformPermissions,
  PLATFORM_STEP_UP,
  PlatformPermissionChecker,
  type PlatformPermissionOverride,
  type PlatformRole,
  resolvePlatformPermissions,
  stepUpKey,
} from '../../platformPermissions.ts';

const override = (on: string, action: string, effect: 'allow' | 'deny'): PlatformPermissionOverride => ({
  on,
  action,
  effect,
});
/**
 * The cast lets a test pass a role that PLATFORM_ROLE_DEFAULTS doesn't have, as stored data could.
 */
const operator = (roles: string[], overrides: PlatformPermissionOverride[] = []) =>
  PlatformPermissionChecker.fromDb(
    { rolesForUser: async () => roles as PlatformRole[], overridesForUser: async () => overrides },
    'u',
  );

it('resolves roles and overrides, without the resources that nothing is granted on', () => {
  const { resolved } = resolvePlatformPermissions({
    roles: ['superadmin_support'],
    overrides: [
      override('admins', 'read', 'allow'),
      override('users', 'read', 'deny'),
      override('users', 'read', 'allow'),
    ],
  });
  // The support role has nothing on admins, so read comes from the override alone. Once one action
  // is granted, the map also spells out the others as false.
  expect(resolved.admins).toEqual({ read: true, grant: false });
  // The denial of users.read comes before the allow and still wins, so the order of overrides
  // doesn't matter.
  expect(resolved.users).toMatchObject({ read: false, update: true });
  expect(resolved.demo_accounts).toBeUndefined();
});

it('lets only an owner hand on the right to grant', async () => {
  const owner = await operator(['superadmin_owner'], [override('organizations', 'delete', 'deny')]);
  const granting = await operator(['superadmin_support'], [override('admins', 'grant', 'allow')]);
  const support = await operator(['superadmin_support']);
  const pairs = [
    ['admins', 'grant'],
    ['users', 'read'],
    ['organizations', 'delete'],
  ] as const;
  // Each row is a pair and its columns are owner, granting and support. Holding admins.grant by
  // override lets an operator override users.read, which they hold, but not admins.grant itself.
  // In the last row even the owner fails, because organizations.delete is denied to them.
  expect(pairs.map(([on, action]) => [owner, granting, support].map((one) => one.canOverride({ on, action })))).toEqual(
    [
      [true, false, false],
      [true, true, false],
      [false, false, false],
    ],
  );
});

it('names and refuses what goes beyond the permissions of an operator', async () => {
  const support = await operator(['superadmin_support']);
  // Read is held and create is false, so neither exceeds the authority. Ban is requested and not
  // held.
  expect(support.pairsExceedingAuthority({ users: { read: true, ban: true, create: false } })).toEqual([
    { on: 'users', action: 'ban' },
  ]);
  expect(() => support.assert({ on: 'users', action: 'ban' })).toThrow('action=ban on=users for user=u');
});

it('knows who is no operator', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const stranger = await operator(['superadmin_cook']);
  // An unknown role is skipped with one warning and still yields a checker, though one without
  // permissions. An empty list of roles is rejected instead.
  expect(stranger.can(ANY_PLATFORM_PERMISSION)).toBe(false);
  expect(warn).toHaveBeenCalledTimes(1);
  warn.mockRestore();
  await expect(operator([])).rejects.toThrow('User u is not a platform admin');
  const empty = { roles: [], resolved: { users: { read: false } } };
  expect(() => PlatformPermissionChecker.fromCache(empty, 'u')).toThrow('User u is not a platform admin');
});

it('asks for a second factor only for what exists', () => {
  const keys = allPlatformPermissions.map(stepUpKey);
  expect(keys).toHaveLength(49);
  // PLATFORM_STEP_UP is keyed by plain strings, so a misspelt key would compile and never match.
  // This comparison finds it.
  expect(Object.keys(PLATFORM_STEP_UP).filter((key) => !keys.includes(key))).toEqual([]);
});
