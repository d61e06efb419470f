/*
 * Shows the capability list inside the superadmin frame, with one refresh object shared by the
 * frame and the list. The permission to read decides whether the screen is allowed. The permission
 * to update is asked separately and only passed down, so lacking it doesn't close the screen.
 */
import { ANY_PLATFORM_PERMISSION, type PlatformPermission } from '@quorvelane/domain/platformPermissions';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { CapabilityList } from './CapabilityList';

const READ: PlatformPermission = { on: 'client_capabilities', action: 'read' };

/** Which older versions are still in use, and who of their users must update. */
export function SuperadminClientCapabilities() {
  const can = usePlatformCan();
  const refresh = useSuperadminRefresh({ pullToRefresh: true });
  return (
    <SuperadminScreen
      title="توافق إصدارات التطبيق"
      allowed={can(ANY_PLATFORM_PERMISSION) && can(READ)}
      permission={READ}
      refresh={refresh}
    >
      <CapabilityList canUpdate={can({ on: 'client_capabilities', action: 'update' })} refresh={refresh} />
    </SuperadminScreen>
  );
}
