import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { ClinicDirectoryContent } from './ClinicDirectoryContent';

const permission = { on: 'organizations', action: 'read' } as const;
/** The keys of paged lists, as that of the clinics, begin with "pagination". */
const keys = [['platform'], ['superadmin'], ['pagination']];

/** Every clinic that the operator looks after. */
export function SuperadminClinics() {
  const can = usePlatformCan();
  const refresh = useSuperadminRefresh({ keys, pullToRefresh: true });
  return (
    <SuperadminScreen title="العيادات" allowed={can(permission)} permission={permission} refresh={refresh}>
      <ClinicDirectoryContent refresh={refresh} />
    </SuperadminScreen>
  );
}
