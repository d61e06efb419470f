import { usePlatformCan } from '../../../library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { superadminParents } from '../frame/superadminPaths';

const permission = { on: 'organizations', action: 'read' } as const;

export function ClinicDetail() {
  const can = usePlatformCan();
  return (
    <SuperadminScreen
      title="تفاصيل العيادة"
      back={superadminParents.clinics}
      allowed={can(permission)}
      permission={permission}
    >
      {null}
    </SuperadminScreen>
  );
}
