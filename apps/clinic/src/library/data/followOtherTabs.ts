import { type Observable, observable } from '@legendapp/state';
import { otherTabIds$, sharedTabTracker } from '../../device/tabs';

const CONNECTION = 'sync-connection';

/**
 * One engine syncs for all tabs. A tab that was opened after an update has an engine of its own, which waits for
 * as long as an older one is at work: only the other tabs can tell whether the data are up to date.
 */
export const followOtherTabs = (userId: string, isConnected$: Observable<boolean>) => {
  const answers$ = observable<Record<string, boolean>>({});
  const tell = () => sharedTabTracker.postMessage({ type: CONNECTION, userId, isConnected: isConnected$.peek() });
  const stopListening = sharedTabTracker.registerMessageHandler((message, tab) => {
    if (message.type !== CONNECTION || message.userId !== userId) return;
    if (typeof message.isConnected === 'boolean') answers$[tab]?.set(message.isConnected);
    else tell();
  });
  const stopTelling = isConnected$.onChange(tell);
  sharedTabTracker.postMessage({ type: CONNECTION, userId });
  return {
    isAnyConnected$: observable<boolean>(() => {
      const answers = answers$.get();
      return [...otherTabIds$.get()].some((tab) => answers[tab]);
    }),
    stop: () => {
      stopListening();
      stopTelling();
    },
  };
};
