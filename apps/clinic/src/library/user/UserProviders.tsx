/*
 * Reads the signed-in user's profile, preferences and memberships through live queries, and passes
 * them down in two contexts. The session's user id feeds all three queries. Membership rows become
 * clinic summaries, from which `useResolveSelectedOrganization` picks the open clinic, and that
 * also determines the clinic colour. Both context values are memoized, so readers aren't rendered
 * again for an unchanged value.
 */
import { parseRoles } from '@quorvelane/domain/permissions';
import { type ReactNode, useCallback, useMemo } from 'react';
import { useLiveQuery } from '../data/liveQueries';
import { useSupabaseSession } from '../session/useSupabaseSession';
import { useClinicColor } from '../theme/useClinicColor';
import { OrganizationProvider, type OrganizationSummary } from './organizationContext';
import { createBuildOrganizationsQuery, createBuildProfileQuery, createBuildUserPreferencesQuery } from './queries';
import { useResolveSelectedOrganization } from './useResolveSelectedOrganization';
import { UserProvider } from './userContext';

/** Who is signed in and which clinic is being worked on, from the local database. */
export function UserProviders({ children }: { children: ReactNode }) {
  const [session, { isFetching }] = useSupabaseSession();
  const userId = session?.user.id ?? '';

  const profiles = useLiveQuery(
    useMemo(() => createBuildProfileQuery(userId), [userId]),
    'user:profile',
  );
  const preferences = useLiveQuery(
    useMemo(() => createBuildUserPreferencesQuery(userId), [userId]),
    'user:preferences',
  );
  const memberships = useLiveQuery(
    useMemo(() => createBuildOrganizationsQuery(userId), [userId]),
    'user:organizations',
  );

  // Turns a missing simulation into "none" and the two dates into yes or no: a null ban date gives
  // `isBanned: false`. The array stays the same until the rows change, which keeps the memo of the
  // clinic context valid.
  const allOrganizations = useMemo(
    () =>
      (memberships.data ?? []).map(
        (row): OrganizationSummary => ({
          id: row.organization_id,
          name: row.organization_name,
          roles: parseRoles(row.roles),
          simulation: (row.organization_simulation as OrganizationSummary['simulation'] | null) ?? 'none',
          deletionScheduled: Boolean(row.organization_deletion_scheduled_for),
          isBanned: Boolean(row.organization_banned_at),
        }),
      ),
    [memberships.data],
  );
  // Passes undefined until the memberships are loaded, so that "not known yet" can be told from an
  // empty list, which means no clinic.
  const { resolvedOrganization, setSelectedOrganizationId } = useResolveSelectedOrganization(
    memberships.data && allOrganizations,
  );
  useClinicColor(resolvedOrganization?.id ?? null);

  // Null both while loading and when there is no row; `isProfileFetching` tells the two apart.
  const profile = profiles.data?.[0] ?? null;
  const refetchOrganizations = useCallback(async () => memberships.refresh(), [memberships.refresh]);
  // Kept apart from the clinic's value, so that a changed profile doesn't touch readers of the
  // clinic alone. `onboardingCompleted` is also false while the preferences load or have no row.
  const user = useMemo(
    () => ({
      userId: userId || null,
      isUserFetching: isFetching,
      profileId: profile?.id ?? null,
      profile,
      isProfileFetching: profiles.isLoading,
      refetchProfile: () => void profiles.refresh(),
      onboardingCompleted: preferences.data?.[0]?.onboarding_completed === 1,
    }),
    [userId, isFetching, profile, profiles.isLoading, profiles.refresh, preferences.data],
  );
  const organization = useMemo(
    () => ({
      organizationId: resolvedOrganization?.id ?? null,
      organizationSimulation: resolvedOrganization?.simulation ?? 'none',
      setSelectedOrganizationId,
      isOrganizationsFetching: memberships.isLoading,
      refetchOrganizations,
      allOrganizations,
    }),
    [resolvedOrganization, setSelectedOrganizationId, memberships.isLoading, refetchOrganizations, allOrganizations],
  );

  return (
    <UserProvider value={user}>
      <OrganizationProvider value={organization}>{children}</OrganizationProvider>
    </UserProvider>
  );
}
