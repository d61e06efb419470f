import { usePermissionChecker } from '#/library/permissions/permissionChecker';

/** The id of the viewer's membership, by which the clinic's rows name them, or null. */
export const useCurrentMemberId = (): string | null => usePermissionChecker()?.memberId ?? null;
