import { type Observable, observable } from '@legendapp/state';
import { otherTabIds$, sharedTabTracker } from '#/device/tabs';

const CONNECTION = 'sync-connection';

/**
 * Knows whether another tab is connected to the server. One engine syncs for all tabs, in a shared worker. But a tab
 * that was opened after an update has an engine of its own, which waits until the older one has ended.
 */
export const followOtherTabs = (userId: string, isConnected$: Observable<boolean>) => {
  const answers$ = observable<Record<string, boolean>>({});
  const ask = () => sharedTabTracker.postMessage({ type: CONNECTION, userId });
  const announce = () => sharedTabTracker.postMessage({ type: CONNECTION, userId, isConnected: isConnected$.peek() });
  const stopListening = sharedTabTracker.registerMessageHandler((message, tab) => {
    if (message.type !== CONNECTION || message.userId !== userId) return;
    if (typeof message.isConnected === 'boolean') answers$[tab]?.set(message.isConnected);
    else announce();
  });
  const stopAnnouncing = isConnected$.onChange(({ value: isConnected }) => {
    announce();
    if (isConnected) return;
    // A tab that crashed, or that the browser discarded, never says that it has lost its connection.
    answers$.set({});
    ask();
  });
  ask();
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
