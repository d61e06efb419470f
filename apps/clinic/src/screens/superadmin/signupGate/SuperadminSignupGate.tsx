import { usePlatformCan } from '../../../library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';

const permission = { on: 'signup_gate', action: 'read' } as const;

export function SuperadminSignupGate() {
  const can = usePlatformCan();
  return (
    <SuperadminScreen title="بوّابة التسجيل" allowed={can(permission)} permission={permission}>
      {null}
    </SuperadminScreen>
  );
}
