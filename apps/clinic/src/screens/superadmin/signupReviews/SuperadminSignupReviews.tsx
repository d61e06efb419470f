import { usePlatformCan } from '../../../library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';

const permission = { on: 'signup_reviews', action: 'read' } as const;

export function SuperadminSignupReviews() {
  const can = usePlatformCan();
  return (
    <SuperadminScreen title="مراجعة الحسابات الجديدة" allowed={can(permission)} permission={permission}>
      {null}
    </SuperadminScreen>
  );
}
