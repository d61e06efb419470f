import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';

/** What every change here takes. */
export const GRANT = { on: 'admins', action: 'grant' } as const satisfies PlatformPermission;
