import { type Permission, permissionKey } from '@quorvelane/domain/permissions';
import { allPlatformPairs } from '@quorvelane/domain/permissions/platform/platformTexts';
import { platformRoleDefaultPairs } from '@quorvelane/domain/platformPermissions';
import type { PlatformAdmin } from '@quorvelane/superadmin-db/answers';

type Grants = Pick<PlatformAdmin, 'roles' | 'overrides'>;

/** Whether each permission is granted, by its key. */
export type PlatformPermissionValues = Readonly<Record<string, boolean>>;

/** An operator's current permissions: those of their roles, with their exceptions. */
export const effectiveValues = ({ roles, overrides }: Grants): PlatformPermissionValues => {
  const defaults = platformRoleDefaultPairs(roles);
  return Object.fromEntries([
    ...allPlatformPairs().map((pair) => [permissionKey(pair), defaults.has(permissionKey(pair))]),
    ...overrides.map((override) => [permissionKey(override), override.effect === 'allow']),
  ]);
};

/**
 * The boxes that were changed here, after one more press. One that is back at its current value counts as unchanged, so
 * that it follows what another owner changes.
 */
export const afterToggle = (
  touched: PlatformPermissionValues,
  now: PlatformPermissionValues,
  key: string,
  isOn: boolean,
): PlatformPermissionValues => {
  const { [key]: _, ...others } = touched;
  return isOn === now[key] ? others : { ...others, [key]: isOn };
};

type Change = { permission: Permission; effect: 'allow' | 'deny' | 'clear' };

/**
 * The changes to send for the boxes that were changed here, in the order in which they are shown. A permission that
 * matches the roles again needs no exception.
 */
export const planChanges = (admin: Grants, touched: PlatformPermissionValues): Change[] => {
  const defaults = platformRoleDefaultPairs(admin.roles);
  const now = effectiveValues(admin);
  return allPlatformPairs().flatMap((permission): Change[] => {
    const key = permissionKey(permission);
    const wanted = touched[key];
    if (wanted === undefined || wanted === now[key]) return [];
    if (wanted === defaults.has(key)) return [{ permission, effect: 'clear' }];
    return [{ permission, effect: wanted ? 'allow' : 'deny' }];
  });
};
