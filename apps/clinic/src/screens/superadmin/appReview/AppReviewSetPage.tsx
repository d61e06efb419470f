import { usePlatformCan } from '../../../library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { superadminParents } from '../frame/superadminPaths';

const permission = { on: 'demo_accounts', action: 'read' } as const;

export function AppReviewSetPage() {
  const can = usePlatformCan();
  return (
    <SuperadminScreen
      title="مراجعة المتجر"
      back={superadminParents.appReview}
      allowed={can(permission)}
      permission={permission}
    >
      {null}
    </SuperadminScreen>
  );
}
