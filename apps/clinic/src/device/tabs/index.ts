import { observable } from '@legendapp/state';
import type { TabTracker } from './TabTracker';

export type { TabMessage, TabMessageHandler, TabTracker } from './TabTracker';

/** A phone runs the application once. */
export const isOnlyTabLeftOpen$ = observable(true);
export const otherTabIds$ = observable<ReadonlySet<string>>(new Set<string>());

export const sharedTabTracker: TabTracker = {
  getTabId: () => 'native-tab',
  getOtherTabs: () => new Set(),
  hasOtherTabs: () => false,
  initialize: () => {},
  postMessage: () => {},
  registerMessageHandler: () => () => {},
  cleanup: () => {},
};
