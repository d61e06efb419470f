/*
 * Holds the queries and mutations through which the gate's screens reach the server. Both queries
 * keep their results under one shared key prefix, and the three mutations that change something
 * invalidate that prefix, so the status and the blocked domains are fetched anew together.
 * Checking a domain changes nothing on the server and therefore passes no refresh.
 */
import { useQuery } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { trpc } from '#/library/api/trpc';
import { queryClient } from '#/library/signedIn/queryClient';
import { useConsoleChange } from '../frame/useConsoleChange';

export const SIGNUP_GATE_QUERY_KEY = ['platform', 'signupGate'] as const;

const { signupGate } = trpc.platform;
const ALL_DOMAINS = { limit: 200, offset: 0 };

/**
 * Tying the subscription to focus keeps a screen in the background from rendering again whenever
 * the query's result changes.
 */
export const useSignupGateStatus = (enabled: boolean) =>
  useQuery({
    queryKey: [...SIGNUP_GATE_QUERY_KEY, 'status'],
    queryFn: () => signupGate.status.query(),
    enabled,
    subscribed: useIsFocused(),
  });

/** The domains that operators blocked. */
export const useBlockedDomains = (enabled: boolean) =>
  useQuery({
    queryKey: [...SIGNUP_GATE_QUERY_KEY, 'domains'],
    queryFn: () => signupGate.listDomains.query(ALL_DOMAINS),
    enabled,
    subscribed: useIsFocused(),
  });

/** Checks a domain on request. It is a mutation, so that only the latest answer counts. */
export const useCheckDomain = () => useConsoleChange((domain: string) => signupGate.checkDomain.query({ domain }));

/**
 * React Query matches keys by prefix, so this covers both the 'status' and the 'domains' entries.
 * The promise is dropped, so nothing here waits for the new data.
 */
const refresh = () => void queryClient.invalidateQueries({ queryKey: SIGNUP_GATE_QUERY_KEY });

export const useBlockDomain = () => useConsoleChange(signupGate.blockDomain.mutate, refresh);
export const useUnblockDomain = () => useConsoleChange(signupGate.unblockDomain.mutate, refresh);
export const useSetSignupGateMode = () => useConsoleChange(signupGate.setMode.mutate, refresh);
