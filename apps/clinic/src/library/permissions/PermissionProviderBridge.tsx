/*
 * Turns the live permission rows of the current user into a payload and provides a checker made
 * from it. When the rows change, the payload is computed anew and reaches the components below.
 */
import { permissionPayloadFromRows } from '@quorvelane/domain/permissions';
import { type ReactNode, useMemo } from 'react';
import { createBuildPermissionRowsQuery } from '../data/createBuildPermissionRowsQuery';
import { useLiveQuery } from '../data/liveQueries';
import { useNullableOrganization } from '../user/organizationContext';
import { useHasLoadedOnce } from '../user/useHasLoadedOnce';
import { useNullableUser } from '../user/userContext';
import { PermissionCheckerProvider } from './permissionChecker';

/** Follows what the server grants the signed-in user: a right that is taken away is gone from open screens too. */
export function PermissionProviderBridge({ children }: { children: ReactNode }) {
  const { userId } = useNullableUser();
  const { organizationId } = useNullableOrganization();
  const { data, isLoading } = useLiveQuery(
    useMemo(() => createBuildPermissionRowsQuery(userId), [userId]),
    'user:permissions',
  );
  const payload = useMemo(() => permissionPayloadFromRows(data ?? [], userId), [data, userId]);
  // Before the rows arrive, the payload is built from an empty list. Drawing nothing until then
  // keeps screens from taking that for missing rights.
  if (!useHasLoadedOnce(isLoading)) return null;
  return (
    <PermissionCheckerProvider userId={userId} orgId={organizationId} payload={payload}>
      {children}
    </PermissionCheckerProvider>
  );
}
