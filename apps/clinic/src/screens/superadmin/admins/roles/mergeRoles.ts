import { PLATFORM_ROLES, type PlatformRole } from '@quorvelane/domain/platformPermissions';

type Roles = readonly PlatformRole[];

/** The roles as they are now, with what was ticked and unticked here since `before`. */
export const mergeRoles = ({ before, chosen, now }: Record<'before' | 'chosen' | 'now', Roles>): PlatformRole[] =>
  PLATFORM_ROLES.filter((role) => {
    const isTouched = before.includes(role) !== chosen.includes(role);
    return (isTouched ? chosen : now).includes(role);
  });
