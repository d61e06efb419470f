import { observable } from '@legendapp/state';
import { makeRunInOneTab } from './makeRunInOneTab';
import { makeTabTracker } from './makeTabTracker';
import { TAB_CHANNEL } from './TabTracker';

export type { RunInOneTab, TabMessage, TabMessageHandler, TabTracker } from './TabTracker';

export const otherTabIds$ = observable<ReadonlySet<string>>(new Set<string>());
export const isOnlyTabLeftOpen$ = observable<boolean>(() => otherTabIds$.get().size === 0);

/** After waiting this long for the lock, the work runs without it: a suspended tab would hold the lock for ever. */
const LOCK_TIMEOUT_MS = 40_000;

export const sharedTabTracker = makeTabTracker({
  channelName: TAB_CHANNEL,
  onChange: (others) => otherTabIds$.set(others),
});

export const inTurnOfTabs = async <T>(name: string, work: () => Promise<T>): Promise<T> => {
  const locks = globalThis.navigator?.locks;
  if (!locks) return work();
  let hasBegun = false;
  const begin = () => {
    hasBegun = true;
    return work();
  };
  const timeout = new AbortController();
  setTimeout(() => timeout.abort(), LOCK_TIMEOUT_MS);
  return locks.request(name, { signal: timeout.signal }, begin).catch((error) => {
    if (hasBegun) throw error;
    return work();
  });
};

export const runInOneTab = makeRunInOneTab(sharedTabTracker);

sharedTabTracker.initialize();
// A page in the back/forward cache comes back without loading.
globalThis.addEventListener?.('pagehide', () => sharedTabTracker.cleanup());
globalThis.addEventListener?.('pageshow', () => sharedTabTracker.initialize());
