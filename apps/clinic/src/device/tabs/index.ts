import { observable } from '@legendapp/state';
import type { TabTracker } from './TabTracker';

export type { TabMessage, TabMessageHandler, TabTracker } from './TabTracker';

/** A phone runs the application once. */
export const isOnlyTabLeftOpen$ = observable(true);
export const otherTabIds$ = observable<ReadonlySet<string>>(new Set<string>());

/** A lock across tabs: runs the work while no other tab does any under the same name. A closed tab releases it. */
export const inTurnOfTabs = <T>(_name: string, work: () => Promise<T>): Promise<T> => work();

export const sharedTabTracker: TabTracker = {
  getTabId: () => 'native-tab',
  getOtherTabs: () => new Set(),
  hasOtherTabs: () => false,
  initialize: () => {},
  postMessage: () => {},
  registerMessageHandler: () => () => {},
  cleanup: () => {},
};
