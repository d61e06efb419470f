import { type Observable, observable } from '@legendapp/state';
import { otherTabIds$, sharedTabTracker } from '#/device/tabs';

const CONNECTION = 'sync-connection';

/**
 * Knows whether another tab is connected to the server. One engine syncs for all tabs, in a shared worker. But a tab
 * that was opened after an update has an engine of its own, which waits until the older one has ended.
 */
export const followOtherTabs = (userId: string, isConnected$: Observable<boolean>) => {
  const answers$ = observable<Record<string, boolean>>({});
  const announce = () => sharedTabTracker.postMessage({ type: CONNECTION, userId, isConnected: isConnected$.peek() });
  const stopListening = sharedTabTracker.registerMessageHandler((message, tab) => {
    if (message.type !== CONNECTION || message.userId !== userId) return;
    if (typeof message.isConnected === 'boolean') answers$[tab]?.set(message.isConnected);
    else announce();
  });
  const stopAnnouncing = isConnected$.onChange(announce);
  sharedTabTracker.postMessage({ type: CONNECTION, userId });
  return {
    isAnyConnected$: observable<boolean>(() => {
      const answers = answers$.get();
      return [...otherTabIds$.get()].some((tab) => answers[tab]);
    }),
    stop: () => {
      stopListening();
      stopAnnouncing();
    },
  };
};
