import { observable } from '@legendapp/state';
import { makeRunInOneTab } from './makeRunInOneTab';
import { makeTabTracker } from './makeTabTracker';
import { TAB_CHANNEL } from './TabTracker';

export type { RunInOneTab, TabMessage, TabMessageHandler, TabTracker } from './TabTracker';

export const otherTabIds$ = observable<ReadonlySet<string>>(new Set<string>());
export const isOnlyTabLeftOpen$ = observable<boolean>(() => otherTabIds$.get().size === 0);

/** After this time the lock is released: a tab that the device has suspended would hold it for ever. */
const LONGEST_TURN_MS = 40_000;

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
  const patience = new AbortController();
  setTimeout(() => patience.abort(), LONGEST_TURN_MS);
  return locks.request(name, { signal: patience.signal }, begin).catch((error) => {
    if (hasBegun) throw error;
    return work();
  });
};

export const runInOneTab = makeRunInOneTab(sharedTabTracker);

sharedTabTracker.initialize();
// A page that is kept for "back" comes to life again without loading.
globalThis.addEventListener?.('pagehide', () => sharedTabTracker.cleanup());
globalThis.addEventListener?.('pageshow', () => sharedTabTracker.initialize());
