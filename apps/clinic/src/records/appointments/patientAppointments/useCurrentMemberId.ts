import { usePermissionChecker } from '#/library/permissions/permissionChecker';

/** Under which id the clinic's rows name the viewer, or null. */
export const useCurrentMemberId = (): string | null => usePermissionChecker()?.memberId ?? null;
