import { useValue } from '@legendapp/state/react';
import { replaceEqualDeep, skipToken } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import { usePermissionChecker } from '../permissions/permissionChecker';
import type { BuildQuery, LiveQuery, LiveResult } from './LiveQuery';
import { awaitedQueryOf, queryOf } from './liveQueryCache';
import type { PowerSyncSystem } from './PowerSyncSystem';
import type { SyncPriority, SystemStatus } from './syncStatus';
import { system$ } from './system';
import { isClinicComplete } from './trackCompleteRights';

export { watchesTables } from './LiveQuery';
/** Stands in for a query that is not to run. */
export { skipToken };

const SystemContext = createContext<PowerSyncSystem | null>(null);

/** Gives the screens beneath it the current user's data system; draws nothing while there is none. */
export function SystemProvider({ children }: { children: ReactNode }) {
  const system = useValue(system$) as PowerSyncSystem | null;
  return system ? <SystemContext.Provider value={system}>{children}</SystemContext.Provider> : null;
}

/** Null where nobody is signed in, as in the gallery. */
export const useNullableSystem = () => useContext(SystemContext);

export const useSystem = (): PowerSyncSystem => {
  const system = useNullableSystem();
  if (!system) throw new Error('System context not found');
  return system;
};

/**
 * The status changes several times with every upload. So a component renders again only for the fields that it has read:
 * else so would all pages that were opened before, which stay mounted.
 */
const useNullableSystemStatus = (): SystemStatus | undefined => {
  const system = useNullableSystem();
  const checker = usePermissionChecker();
  const [status, setStatus] = useState(() => system?.currentStatus);
  const shown = useRef(status);
  const [fields] = useState(() => new Set<keyof SystemStatus>(['completeRights']));
  useEffect(() => {
    const ended = new AbortController();
    const follow = (latest: SystemStatus) => {
      const next = replaceEqualDeep(shown.current, latest);
      if ([...fields].every((field) => next[field] === shown.current?.[field])) return;
      shown.current = next;
      setStatus(next);
    };
    system?.listenToStatusChange(follow, ended.signal);
    return () => ended.abort();
  }, [system, fields]);
  const completeRights = status?.completeRights ?? null;
  const isComplete = useMemo(() => !checker || isClinicComplete(completeRights, checker), [completeRights, checker]);
  return useMemo(() => {
    const all = isComplete ? status : status && { ...status, isFirstSyncCompleted: false };
    const get = (from: SystemStatus, field: keyof SystemStatus) => {
      fields.add(field);
      return from[field];
    };
    return all && new Proxy(all, { get: get as ProxyHandler<SystemStatus>['get'] });
  }, [status, isComplete, fields]);
};

/**
 * The state of the user's data. What it says of the first sync holds for the clinic that is open, as far as the user
 * may read it now.
 */
export const useSystemStatus = (): SystemStatus => {
  const status = useNullableSystemStatus();
  if (!status) throw new Error('System context not found');
  return status;
};

/** Whether rows of the clinic are still on their way here. False where nobody is signed in, as in the gallery. */
export const useIsClinicArriving = (): boolean => useNullableSystemStatus()?.isFirstSyncCompleted === false;

/** Whether the first sync of a priority has completed on this device, now or ever. */
export const usePrioritySyncStatus = (priority: SyncPriority) => useSystemStatus().prioritySyncCompletion[priority];

const NOTHING: LiveResult<never> = { data: undefined, isLoading: false, error: undefined };
const readNothing = () => NOTHING;
const doNothing = () => {};
const refreshNothing = async () => {};

type Options = {
  /** For rows that are out of sight, or take long to read: after a change, the query runs after the others. */
  canWait?: boolean;
  /** For a screen that stays in sight beneath a route of its stack, as a list does beneath a sheet. */
  isSeenWhenCovered?: boolean;
};

const useLiveResult = <Row,>(
  query: LiveQuery<Row> | undefined,
  { canWait = false, isSeenWhenCovered = false }: Options = {},
): LiveResult<Row> => {
  // A screen that is covered keeps its rows, and updates when it is seen again.
  const isFocused = useIsFocused() || isSeenWhenCovered;
  const subscribe = useCallback(
    (listener: () => void) => (query && isFocused ? query.subscribe(listener, canWait) : doNothing),
    [query, isFocused, canWait],
  );
  const read = query?.getResult ?? readNothing;
  return useSyncExternalStore<LiveResult<Row>>(subscribe, read, read);
};

/**
 * The rows of a query, again whenever a table that it reads changes, here or by sync. Keep `build` the same
 * function for as long as its parameters are the same.
 *
 *     const build = useMemo(() => createBuildPatientsQuery({ organizationId }), [organizationId]);
 *     const { data, isLoading } = useLiveQuery(build, 'patients:list');
 */
export const useLiveQuery = <Row,>(build: BuildQuery<Row> | typeof skipToken, name?: string, options?: Options) => {
  const system = useSystem();
  const query = build === skipToken ? undefined : queryOf(system, build, name);
  return { ...useLiveResult(query, options), refresh: query?.refresh ?? refreshNothing };
};

/** Gets the promise for which a suspended screen waits, so that a component around it can follow it. */
export const AwaitedRowsContext = createContext<(rows: Promise<unknown>) => void>(doNothing);

/** `useLiveQuery` for a component that suspends until its first rows are there. */
export const useLiveSuspenseQuery = <Row,>(build: BuildQuery<Row>, name?: string, options?: Options) => {
  const system = useSystem();
  const query = awaitedQueryOf(system, build, name);
  const { data, error } = useLiveResult(query, options);
  const announce = useContext(AwaitedRowsContext);
  if (!data) {
    if (error) throw error;
    const rows = query.load();
    announce(rows);
    // Not React's `use`: React would then continue the half-rendered component, and fail at the hooks that follow.
    throw rows;
  }
  return { data: data ?? [], refresh: query.refresh };
};

/**
 * Starts the queries of a screen before it renders. They run at the same time, and it may not have to suspend at all.
 *
 *     const startQuery = useQueryStarter();
 *     <Row onPressIn={() => startQuery(createBuildPatientQuery(id), 'patient:page')} />
 */
export const useQueryStarter = () => {
  const system = useSystem();
  return useCallback(
    <Row,>(build: BuildQuery<Row>, name?: string) => void awaitedQueryOf(system, build, name),
    [system],
  );
};

/**
 * Starts a query while a component first renders, for another one further down that will suspend on it. Only then: pages
 * stay mounted behind others, and would read rows again with each render that the cache no longer has.
 */
export const useStartLiveQuery = <Row,>(build: BuildQuery<Row>, name?: string) => {
  const startQuery = useQueryStarter();
  useState(() => startQuery(build, name));
};

/** Prefetches rows that will be wanted next, such as those of the neighbouring week. */
export const usePrefetchLiveQueries = (builds: readonly BuildQuery<unknown>[]) => {
  const system = useSystem();
  useEffect(() => {
    for (const build of builds) {
      const query = queryOf(system, build);
      if (!query.getResult().data) void query.load();
    }
  }, [system, builds]);
};
