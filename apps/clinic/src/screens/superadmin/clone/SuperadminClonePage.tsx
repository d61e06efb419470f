import { usePlatformCan } from '../../../library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';

const permission = { on: 'demo_accounts', action: 'read' } as const;

export function SuperadminClonePage() {
  const can = usePlatformCan();
  return (
    <SuperadminScreen title="استنساخ العيادات" allowed={can(permission)} permission={permission}>
      {null}
    </SuperadminScreen>
  );
}
