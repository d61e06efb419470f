/*
 * Gives screens one hook for each read and each change of accounts and clinic bans. Reads go
 * through the query cache under the keys below, except memberships, which come from a live query
 * on a local collection. Changes run through useConsoleChange, with invalidateUserData as the step
 * that refreshes the reads. That refresh finds queries by the beginning of their keys, so a new
 * query about accounts has to start with one of the listed keys or be added to the list.
 */
import type { MemberRole } from '@quorvelane/domain/permissions/roles';
import { isUsableUserSearchTerm } from '@quorvelane/phone/userSearch';
import type { CreateUserInput, OrganizationInput } from '@quorvelane/superadmin-db/accountForms';
import type { BanReason } from '@quorvelane/superadmin-db/bans';
import { ORGANIZATIONS_QUERY_KEY, USER_MEMBERSHIPS_QUERY_KEY } from '@quorvelane/superadmin-db/createSuperadminDb';
import { eq, useLiveQuery } from '@tanstack/react-db';
import { useQuery } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { useMemo } from 'react';
import { trpc } from '#/library/api/trpc';
import { queryClient } from '#/library/signedIn/queryClient';
import { CLINIC_DIRECTORY_LIST_KEY, CLINIC_DIRECTORY_QUERY_KEY } from '../clinics/clinicDirectory';
import { useSuperadminDb } from '../frame/SuperadminDbContext';
import { useConsoleChange } from '../frame/useConsoleChange';

/*
 * How the console reads and changes accounts, and the clinics' data that this needs. Searches keep the rows of the
 * previous one while they load. Queries by id don't, so that they never show the answer for another id.
 */

export const USER_SEARCH_QUERY_KEY = ['platform', 'users', 'search'] as const;
/** Begins with the key of the searches, so that whatever invalidates them also refreshes the list. */
export const USER_LIST_QUERY_KEY = [...USER_SEARCH_QUERY_KEY, 'all', 'list'] as const;
export const USER_DETAIL_QUERY_KEY = ['platform', 'users', 'detail'] as const;
export const ORGANIZATION_BANS_QUERY_KEY = ['platform', 'organizations', 'activeBans'] as const;

export const useUserSearch = (term: string, enabled: boolean) => {
  // The trimmed term is used for the key, the request and the check, so "hala" and " hala " share
  // one cache entry.
  const trimmed = term.trim();
  return useQuery({
    queryKey: [...USER_SEARCH_QUERY_KEY, trimmed],
    queryFn: () => trpc.platform.users.search.query({ term: trimmed }),
    enabled: enabled && isUsableUserSearchTerm(trimmed),
    subscribed: useIsFocused(),
  });
};

/**
 * A search for "all" doesn't collide with this list: its key ends at 'all', while this one has
 * 'list' after it.
 */
export const useUserList = (enabled: boolean) =>
  useQuery({
    queryKey: USER_LIST_QUERY_KEY,
    queryFn: () => trpc.platform.users.list.query(),
    enabled,
    subscribed: useIsFocused(),
  });

export const useUserDetail = (userId: string | undefined, enabled = true) =>
  useQuery({
    queryKey: [...USER_DETAIL_QUERY_KEY, userId],
    queryFn: () => {
      // A disabled query doesn't run by itself, but a manual refetch would still get here without
      // an id. The check also narrows the type for the call below.
      if (!userId) throw new Error('missing_user_id');
      return trpc.platform.users.get.query({ userId });
    },
    enabled: enabled && Boolean(userId),
    placeholderData: undefined,
    subscribed: useIsFocused(),
  });

export const useOrganizationSearch = (term: string, enabled: boolean) => {
  const trimmed = term.trim();
  return useQuery({
    queryKey: ['platform', 'organizations', 'search', trimmed],
    queryFn: () => trpc.platform.organizations.search.query({ term: trimmed }),
    enabled: enabled && trimmed !== '',
    subscribed: useIsFocused(),
  });
};

/** Which of these clinics are banned now. */
export const useOrganizationBans = (organizationIds: readonly string[]) => {
  // The ids are joined in the order given, so the same clinics in another order are a separate
  // entry. Without ids nothing is requested.
  const { data, isLoading } = useQuery({
    queryKey: [...ORGANIZATION_BANS_QUERY_KEY, organizationIds.join(',')],
    queryFn: () => trpc.platform.organizations.activeBans.query({ organizationIds: [...organizationIds] }),
    enabled: organizationIds.length > 0,
    placeholderData: undefined,
  });
  // Empty until data arrives, so an empty set means "none banned" only once loading is over. The
  // set is kept until the data changes, which spares its users needless renders.
  const bannedOrgIds = useMemo(() => new Set(data?.data.map(({ organizationId }) => organizationId)), [data]);
  return { bannedOrgIds, isLoading };
};

/** The user's places in clinics, the oldest first. */
export const useUserMemberships = (userId: string) => {
  const { attempt, collections } = useSuperadminDb();
  // Both the user and the attempt are part of the key, so a change of either one makes this a
  // different query.
  const { data, isLoading } = useLiveQuery({
    queryKey: [...USER_MEMBERSHIPS_QUERY_KEY, userId, attempt],
    query: (q) =>
      q
        .from({ membership: collections.userMemberships })
        .where(({ membership }) => eq(membership.user_id, userId))
        .orderBy(({ membership }) => membership.created_at, 'asc'),
  });
  return { memberships: data, isLoading };
};

/** Loads everything again that a change of one account may have affected; without an id, of any account. */
export const invalidateUserData = (userId?: string): void => {
  // Without an id the shorter detail key matches the details of every account. The search key also
  // covers the full list.
  const keys = [
    USER_SEARCH_QUERY_KEY,
    userId ? [...USER_DETAIL_QUERY_KEY, userId] : USER_DETAIL_QUERY_KEY,
    USER_MEMBERSHIPS_QUERY_KEY,
    ORGANIZATIONS_QUERY_KEY,
    ORGANIZATION_BANS_QUERY_KEY,
    CLINIC_DIRECTORY_QUERY_KEY,
    CLINIC_DIRECTORY_LIST_KEY,
  ];
  // Not awaited: the refetches run on their own, and the caller goes on before fresh data is
  // there.
  for (const queryKey of keys) void queryClient.invalidateQueries({ queryKey });
};

/**
 * Takes the account to refresh from the input itself, so each input that goes through here carries
 * its userId or leaves it undefined.
 */
const useChange = <Input extends { userId?: string }>(change: (input: Input) => Promise<void>) =>
  useConsoleChange(change, ({ userId }) => invalidateUserData(userId));

const { users, organizations } = trpc.platform;
type OfUser<Input = object> = Input & { userId: string };
/**
 * A ban of a clinic names no account, so userId is undefined and the details of all accounts are
 * refreshed.
 */
type OfClinic<Input = object> = Input & { organizationId: string; userId?: undefined };
type Ban = { reason: BanReason; note: string };

/**
 * Calls useConsoleChange directly: there is no userId yet to refresh by, and useChange would type
 * the server's answer as void.
 */
export const useCreateUser = () =>
  useConsoleChange(
    (input: CreateUserInput) => users.create.mutate(input),
    () => invalidateUserData(),
  );
export const useUpdateUserProfile = () =>
  useChange((input: OfUser<{ firstName: string; lastName: string; completeOnboarding: boolean }>) =>
    users.updateProfile.mutate(input),
  );
export const useChangeUserEmail = () =>
  useChange((input: OfUser<{ email: string; autoConfirm: boolean }>) => users.changeEmail.mutate(input));
export const useSetUserPhone = () =>
  useChange((input: OfUser<{ phone: string; autoConfirm: boolean }>) => users.setPhone.mutate(input));
export const useSetUserPassword = () =>
  useChange((input: OfUser<{ password: string }>) => users.setPassword.mutate(input));
export const useAssignUserToOrganization = () =>
  useChange((input: OfUser<{ organization: OrganizationInput; roles: MemberRole[] }>) => users.assign.mutate(input));
export const useRemoveUserFromOrganization = () =>
  useChange((input: OfUser<{ membershipId: string }>) => users.removeMembership.mutate(input));
export const useBanUser = () => useChange((input: OfUser<Ban>) => users.ban.mutate(input));
export const useUnbanUser = () => useChange((input: OfUser<{ note: string }>) => users.unban.mutate(input));
export const useBanOrganization = () => useChange((input: OfClinic<Ban>) => organizations.ban.mutate(input));
export const useUnbanOrganization = () =>
  useChange((input: OfClinic<{ note: string }>) => organizations.unban.mutate(input));
