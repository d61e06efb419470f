import type { Permission } from '@quorvelane/domain/permissions';
import type { PlatformRole } from '@quorvelane/domain/platformPermissions';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { trpc } from '#/library/api/trpc';
import { UserFacingError } from '#/utils/UserFacingError';
import { useConsoleChange } from '../frame/useConsoleChange';

const PLATFORM_ADMINS_QUERY_KEY = ['platform', 'admins', 'list'] as const;

/** All operators, or those who match a search term. */
export const usePlatformAdminsList = (typed: string, enabled: boolean) => {
  const term = typed.trim();
  return useQuery({
    queryKey: [...PLATFORM_ADMINS_QUERY_KEY, term],
    queryFn: () => trpc.platform.admins.list.query(term ? { term } : {}),
    enabled,
    subscribed: useIsFocused(),
  });
};

/** An operator's current roles. The list on the screen may be outdated, if another owner has changed them. */
export const readAdminRoles = async (userId: string): Promise<PlatformRole[]> => {
  const { data } = await trpc.platform.admins.list.query({});
  const admin = data.find((each) => each.userId === userId);
  if (!admin) throw new UserFacingError('أُزيل هذا المستخدم من مشرفي المنصّة قبل قليل. لم تُحفظ التغييرات.');
  return admin.roles;
};

/** People who could become operators, by a search term. Without one, nothing is requested. */
export const useAdminCandidates = (typed: string, enabled: boolean) => {
  const term = typed.trim();
  return useQuery({
    queryKey: ['platform', 'admins', 'candidates', term],
    queryFn: () => trpc.platform.admins.searchCandidates.query({ term }),
    enabled: enabled && term !== '',
    subscribed: useIsFocused(),
  });
};

type Reasoned = { userId: string; reason: string };

const useAdminChange = <Input extends Reasoned>(change: (input: Input) => Promise<unknown>) => {
  const client = useQueryClient();
  return useConsoleChange(change, () => void client.invalidateQueries({ queryKey: PLATFORM_ADMINS_QUERY_KEY }));
};

/** Replaces all of somebody's roles. Without any, they are no operator any more. */
export const useSetAdminRoles = () =>
  useAdminChange((input: Reasoned & { roles: PlatformRole[] }) => trpc.platform.admins.setRoles.mutate(input));

export const useSetAdminOverride = () =>
  useAdminChange((input: Reasoned & { permission: Permission; effect: 'allow' | 'deny' }) =>
    trpc.platform.admins.setOverride.mutate(input),
  );

/** Removes an exception, so that the operator's roles decide about the permission again. */
export const useClearAdminOverride = () =>
  useAdminChange((input: Reasoned & { permission: Permission }) => trpc.platform.admins.clearOverride.mutate(input));
