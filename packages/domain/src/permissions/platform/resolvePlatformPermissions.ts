/*
 * Turns an operator's role names and overrides into a map of resource, action and boolean. The
 * roles give a set of default keys, the overrides are reduced to one effect per key, and each
 * registered action is then decided from both.
 */
import { type Permission, permissionKey } from '../registry.ts';
import type { ResourceMap } from '../resolvePermissions.ts';
import { PLATFORM_PERMISSION_REGISTRY, PLATFORM_ROLE_DEFAULTS, type PlatformRole } from './platformRegistry.ts';

export type PlatformPermissionOverride = Permission & { effect: 'allow' | 'deny' };

/** What operators with these roles may do, unless overrides say otherwise, as "users.read". */
export const platformRoleDefaultPairs = (roles: readonly string[]): ReadonlySet<string> => {
  const defaults = new Set<string>();
  for (const role of roles) {
    // Object.hasOwn keeps inherited names such as "constructor" from passing as roles.
    if (!Object.hasOwn(PLATFORM_ROLE_DEFAULTS, role)) {
      console.warn(
        `[platform-permission-checker] resolvePlatformPermissions: ignoring unknown role ${JSON.stringify(role)}`,
      );
      continue;
    }
    for (const permission of PLATFORM_ROLE_DEFAULTS[role as PlatformRole]) defaults.add(permissionKey(permission));
  }
  return defaults;
};

/** What an operator may do: a denial wins over a grant. Resources without any grant are left out. */
export const resolvePlatformPermissions = ({
  roles,
  overrides,
}: {
  roles: readonly string[];
  overrides: readonly PlatformPermissionOverride[];
}): { resolved: ResourceMap } => {
  const defaults = platformRoleDefaultPairs(roles);
  const effects = new Map<string, PlatformPermissionOverride['effect']>();
  for (const override of overrides) {
    const key = permissionKey(override);
    // Once a key is denied it stays denied, so allow, deny, allow ends as deny.
    if (effects.get(key) !== 'deny') effects.set(key, override.effect);
  }
  const isGranted = (key: string) => {
    const effect = effects.get(key);
    // Without an override the role decides.
    return effect === 'allow' || (effect !== 'deny' && defaults.has(key));
  };

  const resolved: ResourceMap = {};
  // Walking the registry, not the overrides, drops overrides for pairs that aren't registered.
  for (const [on, { actions }] of Object.entries(PLATFORM_PERMISSION_REGISTRY)) {
    const map = Object.fromEntries(actions.map((action) => [action, isGranted(permissionKey({ on, action }))]));
    if (Object.values(map).includes(true)) resolved[on] = map;
  }
  return { resolved };
};
