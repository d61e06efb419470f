/*
 * Shares a connectivity checker through a context and lets components render again when its answer
 * changes. `useCanConnectivity` asks the checker which sources a requirement depends on,
 * subscribes to them together, and reads `can` afresh when one of them notifies. The requirement
 * is held by its key, so a caller may build it anew at every render without subscribing again.
 */
import type {
  ConnectivityChecker,
  ConnectivityInput,
  ConnectivityRequirement,
  Subscribable,
} from '@quorvelane/domain/permissions';
import { createContext, type ReactNode, useContext, useMemo, useSyncExternalStore } from 'react';
import { useStableValue } from './useStableValue';

export const ConnectivityCheckerContext = createContext<ConnectivityChecker | null>(null);

export const ConnectivityCheckerProvider = ({
  value,
  children,
}: {
  value: ConnectivityChecker | null;
  children: ReactNode;
}) => <ConnectivityCheckerContext.Provider value={value}>{children}</ConnectivityCheckerContext.Provider>;

export const useConnectivityChecker = () => useContext(ConnectivityCheckerContext);

export const subscribeToAll = (sources: readonly Subscribable[]) => (listener: () => void) => {
  const ends = sources.map((source) => source.subscribe(listener));
  return () => {
    for (const end of ends) end();
  };
};

const keyOf = (requirement: ConnectivityRequirement) => {
  if (requirement.requires === 'online') return 'online';
  const { scope } = requirement;
  return `sync:${scope.kind}:${scope.kind === 'priority' ? scope.priority : scope.name}`;
};

/**
 * Sorting makes the order of the inputs irrelevant: 'online' and priority 1, either way round,
 * give `connectivity_all_of(online|sync:priority:1)`. Whatever tells two requirements apart must
 * be in the key, or the older one stays in use.
 */
export const stableInputKey = (input: ConnectivityInput) =>
  'kind' in input ? `${input.kind}(${input.inputs.map(keyOf).sort().join('|')})` : keyOf(input);

/** Whether the network and the sync are as far as `latest` requires, also when that changes. */
export const useCanConnectivity = (latest: ConnectivityInput) => {
  const checker = useConnectivityChecker();
  const input = useStableValue(stableInputKey(latest), latest);
  const subscribe = useMemo(() => subscribeToAll(checker?.collectSubscribables(input) ?? []), [checker, input]);
  // Without a checker nothing is held back: the answer is true, and there is nothing to subscribe
  // to.
  const read = () => checker?.can(input) ?? true;
  return useSyncExternalStore(subscribe, read, read);
};
