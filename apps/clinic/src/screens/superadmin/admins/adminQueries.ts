import type { Permission } from '@quorvelane/domain/permissions';
import type { PlatformRole } from '@quorvelane/domain/platformPermissions';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { trpc } from '#/library/api/trpc';
import { UserFacingError } from '#/utils/UserFacingError';
import { useConsoleChange } from '../frame/useConsoleChange';

const PLATFORM_ADMINS_QUERY_KEY = ['platform', 'admins', 'list'] as const;

/** Those who run the service; with a term, those whom it matches. */
export const usePlatformAdminsList = (typed: string, enabled: boolean) => {
  const term = typed.trim();
  return useQuery({
    queryKey: [...PLATFORM_ADMINS_QUERY_KEY, term],
    queryFn: () => trpc.platform.admins.list.query(term ? { term } : {}),
    enabled,
    subscribed: useIsFocused(),
  });
};

/** What somebody has now: the list on the screen does not hear what other owners change. */
export const readAdminRoles = async (userId: string): Promise<PlatformRole[]> => {
  const { data } = await trpc.platform.admins.list.query({});
  const admin = data.find((each) => each.userId === userId);
  if (!admin) throw new UserFacingError('أُزيل هذا المستخدم من مشرفي المنصّة قبل قليل. لم تُحفظ التغييرات.');
  return admin.roles;
};

/** Those who could run it, too. Without a term nobody is asked for. */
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

/** Exactly these roles from now on; without any, somebody is out. */
export const useSetAdminRoles = () =>
  useAdminChange((input: Reasoned & { roles: PlatformRole[] }) => trpc.platform.admins.setRoles.mutate(input));

export const useSetAdminOverride = () =>
  useAdminChange((input: Reasoned & { permission: Permission; effect: 'allow' | 'deny' }) =>
    trpc.platform.admins.setOverride.mutate(input),
  );

/** The roles decide again. */
export const useClearAdminOverride = () =>
  useAdminChange((input: Reasoned & { permission: Permission }) => trpc.platform.admins.clearOverride.mutate(input));
