import { accessSentence } from '../accessSentence.ts';
import { type GrantDeltas, listGrantDeltas } from '../grantDeltas.ts';
import type { Permission } from '../registry.ts';
import { type PlatformPermissionGroup, pairLabel, resourceLabel } from './platformTexts.ts';
import { type PlatformPermissionOverride, platformRoleDefaultPairs } from './resolvePlatformPermissions.ts';

/** The texts of all permissions that an operator's overrides add to their roles, and of those that they remove. */
export const listPlatformGrantDeltas = (
  roles: readonly string[],
  overrides: readonly PlatformPermissionOverride[],
): GrantDeltas =>
  listGrantDeltas(platformRoleDefaultPairs(roles), overrides, (on, action) => pairLabel({ on, action }));

const READ_ONLY_ACTIONS = ['read', 'view'];

/** "يدير المستخدمون ويطّلع على العيادات"; null if the operator has no permission in the group. */
export const summarizePlatformGroupAccess = (
  held: readonly Permission[],
  { resources }: Pick<PlatformPermissionGroup, 'resources'>,
): string | null => {
  const isHeld = (resource: string, isManaging: boolean) =>
    held.some(({ on, action }) => on === resource && READ_ONLY_ACTIONS.includes(action) !== isManaging);
  const managed = resources.filter((resource) => isHeld(resource, true));
  const viewed = resources.filter((resource) => !managed.includes(resource) && isHeld(resource, false));
  return accessSentence({ managed: managed.map(resourceLabel), viewed: viewed.map(resourceLabel) });
};
