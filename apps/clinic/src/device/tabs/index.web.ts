import { observable } from '@legendapp/state';
import { makeTabTracker } from './makeTabTracker';
import { TAB_CHANNEL } from './TabTracker';

export type { TabMessage, TabMessageHandler, TabTracker } from './TabTracker';

export const otherTabIds$ = observable<ReadonlySet<string>>(new Set<string>());
export const isOnlyTabLeftOpen$ = observable<boolean>(() => otherTabIds$.get().size === 0);

export const sharedTabTracker = makeTabTracker({
  channelName: TAB_CHANNEL,
  onChange: (others) => otherTabIds$.set(others),
});

sharedTabTracker.initialize();
// A page that is kept for "back" comes to life again without loading.
globalThis.addEventListener?.('pagehide', () => sharedTabTracker.cleanup());
globalThis.addEventListener?.('pageshow', () => sharedTabTracker.initialize());
