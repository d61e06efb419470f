import { observable } from '@legendapp/state';
import type { RunInOneTab, TabTracker } from './TabTracker';

export type { RunInOneTab, TabMessage, TabMessageHandler, TabTracker } from './TabTracker';

/** A phone runs the application once. */
export const isOnlyTabLeftOpen$ = observable(true);
export const otherTabIds$ = observable<ReadonlySet<string>>(new Set<string>());

/** A mutex across tabs: runs the work while no other tab does any under the same name. A closed tab releases it. */
export const inTurnOfTabs = <T>(_name: string, work: () => Promise<T>): Promise<T> => work();

export const runInOneTab: RunInOneTab = async (_name, work, signal) => {
  if (!signal.aborted) void work(new AbortController().signal);
  return !signal.aborted;
};

export const sharedTabTracker: TabTracker = {
  getTabId: () => 'native-tab',
  getOtherTabs: () => new Set(),
  hasOtherTabs: () => false,
  initialize: () => {},
  postMessage: () => {},
  registerMessageHandler: () => () => {},
  cleanup: () => {},
};
