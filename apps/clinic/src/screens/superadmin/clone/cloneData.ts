import { isFinalStatus } from '@quorvelane/superadmin-db/consoleJobs';
import { useQuery } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { trpc } from '#/library/api/trpc';
import { queryClient } from '#/library/signedIn/queryClient';
import { useConsoleChange } from '../frame/useConsoleChange';

const { clone } = trpc.platform;
export const CLONE_QUERY_KEY = ['platform', 'clone'] as const;
const SHOWN_CLINICS = 25;
const ASKED_EVERY_MS = 2000;

/** While another search runs, the clinics of the last one stay. */
export const useClonableOrganizations = (search: string, enabled: boolean) =>
  useQuery({
    queryKey: [...CLONE_QUERY_KEY, 'organizations', search],
    queryFn: () => clone.clonableOrganizations.query({ search, limit: SHOWN_CLINICS }),
    enabled,
    subscribed: useIsFocused(),
  });

/** How far a job is; asked again until nothing changes any more. */
export const useCloneStatus = (jobId: string | null) =>
  useQuery({
    queryKey: [...CLONE_QUERY_KEY, 'status', jobId],
    queryFn: () => clone.status.query({ jobId: jobId ?? '' }),
    enabled: jobId !== null,
    placeholderData: undefined,
    subscribed: useIsFocused(),
    refetchInterval: ({ state: { data } }) => (data && isFinalStatus(data.status) ? false : ASKED_EVERY_MS),
  });

const invalidateClones = () => queryClient.invalidateQueries({ queryKey: CLONE_QUERY_KEY });

export const useStartClone = () =>
  useConsoleChange((input: Parameters<typeof clone.start.mutate>[0]) => clone.start.mutate(input), invalidateClones);

export const useCleanupClone = () =>
  useConsoleChange(
    (input: Parameters<typeof clone.cleanup.mutate>[0]) => clone.cleanup.mutate(input),
    invalidateClones,
  );
