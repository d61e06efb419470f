/*
 * Loads the signed-in user's platform permission rows and shares a checker built from them through
 * a context. The bridge runs the live query, folds the rows into a payload and holds its children
 * back until the first load is over. The provider makes the checker from payload and user id, and
 * `usePlatformCan` puts questions to it. Where there is no checker, the answer is false.
 */
import type { PermissionPredicate, ResourceMap } from '@quorvelane/domain/permissions';
import {
  NotAPlatformAdminError,
  PlatformPermissionChecker,
  type PlatformPermissionPayload,
} from '@quorvelane/domain/platformPermissions';
import { createContext, type ReactNode, useCallback, useContext, useMemo } from 'react';
import { useLiveQuery } from '../data/liveQueries';
import { useHasLoadedOnce } from '../user/useHasLoadedOnce';
import { useNullableUser } from '../user/userContext';
import { createBuildPlatformPermissionRowsQuery } from './createBuildPlatformPermissionRowsQuery';

export const PlatformPermissionCheckerContext = createContext<PlatformPermissionChecker | null>(null);

const checkerOf = (payload: PlatformPermissionPayload, userId: string) => {
  try {
    return PlatformPermissionChecker.fromCache(payload, userId);
  } catch (error) {
    // Being no operator is an expected outcome and becomes null. Other errors are thrown on, and
    // since this runs inside `useMemo`, they surface while the provider renders.
    if (error instanceof NotAPlatformAdminError) return null;
    throw error;
  }
};

type Props = { userId: string | null; payload: PlatformPermissionPayload | null; children: ReactNode };

export function PlatformPermissionCheckerProvider({ userId, payload, children }: Props) {
  const checker = useMemo(() => (userId && payload ? checkerOf(payload, userId) : null), [userId, payload]);
  return (
    <PlatformPermissionCheckerContext.Provider value={checker}>{children}</PlatformPermissionCheckerContext.Provider>
  );
}

/** What the signed-in operator of the service may do; null for everybody else. */
export const usePlatformPermissionChecker = () => useContext(PlatformPermissionCheckerContext);

export const usePlatformCan = () => {
  const checker = usePlatformPermissionChecker();
  // The function keeps its identity until the checker changes, so it can stand in dependency lists
  // and still renews them when rights change.
  return useCallback((predicate: PermissionPredicate) => checker?.can(predicate) ?? false, [checker]);
};

type PairRow = { resource: string | null; action: string | null };

/**
 * Groups the rows by resource: (clinics, read) and (clinics, edit) become { clinics: { read: true,
 * edit: true } }. The spread keeps the actions of earlier rows, which a plain assignment would
 * drop. Rows that lack either half are skipped, and duplicates change nothing.
 */
const payloadOf = (rows: readonly PairRow[]): PlatformPermissionPayload => {
  const resolved: ResourceMap = {};
  for (const { resource, action } of rows) {
    if (resource && action) resolved[resource] = { ...resolved[resource], [action]: true };
  }
  return { resolved, roles: [] };
};

/** Follows what the server grants an operator. */
export function PlatformPermissionProviderBridge({ children }: { children: ReactNode }) {
  const { userId } = useNullableUser();
  const { data, isLoading } = useLiveQuery(
    useMemo(() => createBuildPlatformPermissionRowsQuery(userId), [userId]),
    'user:platform-permissions',
  );
  // Without a user there is no payload at all; a user whose rows haven't arrived, or who has none,
  // gets an empty one.
  const payload = useMemo(() => (userId ? payloadOf(data ?? []) : null), [data, userId]);
  // Rendering the children earlier would let them take rows that are still loading for a refusal.
  if (!useHasLoadedOnce(isLoading)) return null;
  return (
    <PlatformPermissionCheckerProvider userId={userId} payload={payload}>
      {children}
    </PlatformPermissionCheckerProvider>
  );
}
