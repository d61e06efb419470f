import { usePermissionChecker } from '../permissions/permissionChecker';

/** The lock of the selected clinic while its deletion is pending, or null. */
export const useOrgLock = () => usePermissionChecker()?.orgLock ?? null;

export const useIsOrgLocked = () => useOrgLock() !== null;

/** Whether the clinic will be deleted because this user, its owner, leaves. */
export const useIsDepartingOwner = () => {
  const checker = usePermissionChecker();
  return Boolean(checker?.orgLock && checker.roles.includes('owner'));
};
