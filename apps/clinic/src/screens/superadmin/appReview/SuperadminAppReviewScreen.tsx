import { usePlatformCan } from '../../../library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';

const permission = { on: 'demo_accounts', action: 'read' } as const;

export function SuperadminAppReviewScreen() {
  const can = usePlatformCan();
  return (
    <SuperadminScreen title="مراجعة المتجر" allowed={can(permission)} permission={permission}>
      {null}
    </SuperadminScreen>
  );
}
