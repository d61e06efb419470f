import { usePlatformCan } from '../../../library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';

const permission = { on: 'organizations', action: 'read' } as const;

export function SuperadminClinics() {
  const can = usePlatformCan();
  return (
    <SuperadminScreen title="العيادات" allowed={can(permission)} permission={permission}>
      {null}
    </SuperadminScreen>
  );
}
