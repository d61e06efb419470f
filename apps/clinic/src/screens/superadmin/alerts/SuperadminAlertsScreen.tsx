/*
 * Frames the system alerts with a title, a permission check, a refresh and a wizard for adding.
 * One refresh object serves both the frame and the list within it.
 */
import { ANY_PLATFORM_PERMISSION } from '@quorvelane/domain/platformPermissions';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { AddingScreen } from '../frame/AddingScreen';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { CreateAlertWizard } from './CreateAlertWizard';
import { SystemAlertsManager } from './SystemAlertsManager';

const READ = { on: 'system_alerts', action: 'read' } as const;
const CREATE = { on: 'system_alerts', action: 'create' } as const;

/** Short notices from the operators to all users. */
export function SuperadminAlertsScreen() {
  const can = usePlatformCan();
  // Decides on two ways into the wizard, the frame's add button and the button of the empty list,
  // so that both appear under the same permission.
  const canCreate = can(CREATE);
  const refresh = useSuperadminRefresh({ pullToRefresh: true });
  return (
    <AddingScreen
      title="تنبيهات النظام"
      allowed={can(ANY_PLATFORM_PERMISSION) && can(READ)}
      permission={READ}
      refresh={refresh}
      adding={canCreate && { label: 'إضافة تنبيه', stepUp: CREATE, testID: 'add-system-alert' }}
      form={(layer) => <CreateAlertWizard {...layer} />}
    >
      {(openCreate) => <SystemAlertsManager canCreate={canCreate} openCreate={openCreate} refresh={refresh} />}
    </AddingScreen>
  );
}
