/*
 * Puts the signup review queue in the console's frame, for operators who may read it. One refresh
 * object goes to both the frame and the list.
 */
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { SuperadminScreen } from '../frame/SuperadminScreen';
import { useSuperadminRefresh } from '../frame/useSuperadminRefresh';
import { QueueContent } from './QueueContent';

/**
 * Used twice below, for the check and for the frame, so the two can't differ.
 */
const permission = { on: 'signup_reviews', action: 'read' } as const;

/** New accounts that may belong to no real clinic. */
export function SuperadminSignupReviews() {
  const can = usePlatformCan();
  const refresh = useSuperadminRefresh({ pullToRefresh: true });
  return (
    <SuperadminScreen
      title="مراجعة الحسابات الجديدة"
      allowed={can(permission)}
      permission={permission}
      refresh={refresh}
    >
      <QueueContent refresh={refresh} />
    </SuperadminScreen>
  );
}
