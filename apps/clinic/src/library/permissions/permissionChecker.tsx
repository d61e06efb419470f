import {
  NotAMemberError,
  PermissionChecker,
  type PermissionPredicate,
  type ResolvedPermissions,
} from '@quorvelane/domain/permissions';
import { createContext, type ReactNode, useCallback, useContext, useMemo } from 'react';

export const PermissionCheckerContext = createContext<PermissionChecker | null>(null);

const checkerOf = (payload: ResolvedPermissions, userId: string, orgId: string) => {
  try {
    return PermissionChecker.fromCache(payload, userId, orgId);
  } catch (error) {
    if (error instanceof NotAMemberError) return null;
    throw error;
  }
};

type Props = {
  userId: string | null;
  orgId: string | null;
  payload: ResolvedPermissions | undefined;
  children: ReactNode;
};

export function PermissionCheckerProvider({ userId, orgId, payload, children }: Props) {
  const checker = useMemo(
    () => (userId && orgId && payload ? checkerOf(payload, userId, orgId) : null),
    [userId, orgId, payload],
  );
  return <PermissionCheckerContext.Provider value={checker}>{children}</PermissionCheckerContext.Provider>;
}

/** What the signed-in user may do in the selected clinic; null for everybody who is no active member of it. */
export const usePermissionChecker = () => useContext(PermissionCheckerContext);

/**
 * A function that answers for any permission, or combination of permissions, whether the user holds it. Controls ask
 * the hook of the same name in `useCan.ts`: it also follows the network, and says why something is refused.
 */
export const useCan = (): ((predicate: PermissionPredicate) => boolean) => {
  const checker = usePermissionChecker();
  return useCallback((predicate) => checker?.can(predicate) ?? false, [checker]);
};
