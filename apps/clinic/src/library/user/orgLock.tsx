import { permissionPayloadFromRows, type ResolvedPermissions } from '@quorvelane/domain/permissions';
import { createContext, type ReactNode, useContext, useMemo } from 'react';
import { createBuildPermissionRowsQuery } from '../data/createBuildPermissionRowsQuery';
import { useLiveQuery } from '../data/liveQueries';
import { useNullableOrganization } from './organizationContext';
import { useNullableUser } from './userContext';

const PermissionsContext = createContext<ResolvedPermissions | null>(null);

/** What the signed-in user may do in each clinic, as the server resolved it. */
export function ResolvedPermissionsProvider({ children }: { children: ReactNode }) {
  const { userId } = useNullableUser();
  const { data } = useLiveQuery(
    useMemo(() => createBuildPermissionRowsQuery(userId), [userId]),
    'user:permissions',
  );
  const payload = useMemo(() => permissionPayloadFromRows(data ?? [], userId) ?? null, [data, userId]);
  return <PermissionsContext.Provider value={payload}>{children}</PermissionsContext.Provider>;
}

/** The lock of the selected clinic while its deletion is pending, or null. */
export const useOrgLock = () => {
  const permissions = useContext(PermissionsContext);
  const { organizationId } = useNullableOrganization();
  return (organizationId && permissions?.orgLockByOrg?.[organizationId]) || null;
};

export const useIsOrgLocked = () => useOrgLock() !== null;

/** The clinic goes because this very user, its owner, leaves. */
export const useIsDepartingOwner = () => {
  const permissions = useContext(PermissionsContext);
  const { organizationId } = useNullableOrganization();
  const isLocked = useIsOrgLocked();
  return isLocked && Boolean(organizationId && permissions?.rolesByOrg[organizationId]?.includes('owner'));
};
