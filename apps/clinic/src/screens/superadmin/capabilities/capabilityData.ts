/*
 * Reads and changes client capabilities over tRPC with React Query. The queries load the list and
 * the installs that lack one capability, and are subscribed only while their screen has focus.
 * Both kinds of change go through one helper, which marks everything under the shared key as
 * stale, so new levels come from the server and aren't patched in here.
 */
import type { ClientCapability, UpdateLevel } from '@quorvelane/domain/clientCapabilities';
import { useQuery } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { trpc } from '#/library/api/trpc';
import { queryClient } from '#/library/signedIn/queryClient';
import { useConsoleChange } from '../frame/useConsoleChange';

/**
 * Both queries begin their keys with this, so invalidating it reaches the list and the lagging
 * installs of every token.
 */
export const CLIENT_CAPABILITIES_QUERY_KEY = ['platform', 'clientCapabilities'] as const;

const { clientCapabilities } = trpc.platform;

/** A token from the server, typed for its procedures. A newer server may have more of them than this build knows. */
const known = (token: string) => token as ClientCapability;

export const useClientCapabilities = (enabled: boolean) =>
  useQuery({
    queryKey: [...CLIENT_CAPABILITIES_QUERY_KEY, 'list'],
    queryFn: () => clientCapabilities.list.query(),
    enabled,
    subscribed: useIsFocused(),
  });

/** Which installs lack a capability. */
export const useLaggingInstalls = (token: string | null) =>
  useQuery({
    queryKey: [...CLIENT_CAPABILITIES_QUERY_KEY, 'lagging', token],
    // The fallback is there for the type, as the query is disabled while the token is null.
    queryFn: () => clientCapabilities.lagging.query({ token: known(token ?? '') }),
    enabled: token !== null,
    placeholderData: undefined,
    subscribed: useIsFocused(),
  });

type Change = { token: string; reason: string };

/**
 * The refetch's promise is dropped, so a change doesn't wait for the new data.
 */
const useChange = <Input extends Change>(change: (input: Input) => Promise<void>) =>
  useConsoleChange(change, () => void queryClient.invalidateQueries({ queryKey: CLIENT_CAPABILITIES_QUERY_KEY }));

export const useSetCapabilityOverride = () =>
  useChange(({ token, ...input }: Change & { level: UpdateLevel }) =>
    clientCapabilities.setOverride.mutate({ token: known(token), ...input }),
  );

export const useClearCapabilityOverride = () =>
  useChange(({ token, reason }: Change) => clientCapabilities.clearOverride.mutate({ token: known(token), reason }));
