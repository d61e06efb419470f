/*
 * Connects the clone screens to the server: two queries search for clinics and follow a job, and
 * two mutations start a copy or delete it. Both query keys begin with CLONE_QUERY_KEY, so the
 * callback given to the mutations can invalidate searches and status at once. The queries are
 * subscribed only while their screen is focused.
 */
import { isFinalStatus } from '@quorvelane/superadmin-db/consoleJobs';
import { useQuery } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { trpc } from '#/library/api/trpc';
import { queryClient } from '#/library/signedIn/queryClient';
import { useConsoleChange } from '../frame/useConsoleChange';

const { clone } = trpc.platform;
export const CLONE_QUERY_KEY = ['platform', 'clone'] as const;
const SHOWN_CLINICS = 25;
const POLL_MS = 2000;

/** The clinics that a search finds. Those of the previous search stay until they are loaded. */
export const useClonableOrganizations = (search: string, enabled: boolean) =>
  useQuery({
    queryKey: [...CLONE_QUERY_KEY, 'organizations', search],
    queryFn: () => clone.clonableOrganizations.query({ search, limit: SHOWN_CLINICS }),
    enabled,
    subscribed: useIsFocused(),
  });

/** The status of a job, which is polled until it is final. */
export const useCloneStatus = (jobId: string | null) =>
  useQuery({
    queryKey: [...CLONE_QUERY_KEY, 'status', jobId],
    queryFn: () => clone.status.query({ jobId: jobId ?? '' }),
    enabled: jobId !== null,
    placeholderData: undefined,
    subscribed: useIsFocused(),
    // Keeps asking while there is no data yet, and starts again when a refetch of a finished job
    // brings a status that isn't final, as when its deletion begins.
    refetchInterval: ({ state: { data } }) => (data && isFinalStatus(data.status) ? false : POLL_MS),
  });

const invalidateClones = () => queryClient.invalidateQueries({ queryKey: CLONE_QUERY_KEY });

export const useStartClone = () =>
  useConsoleChange((input: Parameters<typeof clone.start.mutate>[0]) => clone.start.mutate(input), invalidateClones);

export const useCleanupClone = () =>
  useConsoleChange(
    (input: Parameters<typeof clone.cleanup.mutate>[0]) => clone.cleanup.mutate(input),
    invalidateClones,
  );
