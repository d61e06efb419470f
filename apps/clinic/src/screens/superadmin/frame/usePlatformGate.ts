import type { Permission } from '@quorvelane/domain/permissions';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { explainPermission } from './explainPermission';

/** Whether the operator has a permission, and an explanation to show in place of the controls if not. */
export const usePlatformGate = (permission: Permission) => ({
  can: usePlatformCan()(permission),
  explanation: explainPermission(permission),
});
