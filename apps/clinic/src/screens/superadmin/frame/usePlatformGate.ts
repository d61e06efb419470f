import type { Permission } from '@quorvelane/domain/permissions';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { explainPermission } from './explainPermission';

/** Whether the operator may do it, and what to say in place of the controls if not. */
export const usePlatformGate = (permission: Permission) => ({
  can: usePlatformCan()(permission),
  explanation: explainPermission(permission),
});
