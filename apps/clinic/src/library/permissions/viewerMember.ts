import { observable } from '@legendapp/state';
import { useLayoutEffect } from 'react';
import { usePermissionChecker } from './permissionChecker';

/** The viewer's membership in the open clinic, for code outside of components; null between two clinics. */
export const viewerMemberId$ = observable<string | null>(null);

/** Keeps `viewerMemberId$` current. Rendered once, beneath the permissions. */
export function ViewerMemberBridge() {
  const memberId = usePermissionChecker()?.memberId ?? null;
  useLayoutEffect(() => {
    viewerMemberId$.set(memberId);
    return () => viewerMemberId$.set(null);
  }, [memberId]);
  return null;
}
