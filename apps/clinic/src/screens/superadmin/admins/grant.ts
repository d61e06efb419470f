import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';

/** The permission that every change of operators requires. */
export const GRANT = { on: 'admins', action: 'grant' } as const satisfies PlatformPermission;
