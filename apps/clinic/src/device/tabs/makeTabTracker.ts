/*
 * Keeps the ids of the other open tabs through messages on a `BroadcastChannel`, which never
 * delivers a message to the object that posted it. A new tab greets all, and each answers it
 * alone, so both sides learn of each other. Before `initialize` and after `cleanup` there is no
 * channel, and sending does nothing.
 */
import type { TabMessage, TabMessageHandler, TabTracker, TabTrackerOptions } from './TabTracker';

type Envelope = { from: string; to?: string; kind: 'hello' | 'here' | 'bye' | 'message'; message?: TabMessage };

/** Tabs greet each other when they open and say goodbye when they close. */
export const makeTabTracker = ({
  channelName,
  onMessage,
  onChange,
}: TabTrackerOptions & { onChange: (others: ReadonlySet<string>) => void }): TabTracker => {
  const tabId = globalThis.crypto.randomUUID();
  const others = new Set<string>();
  const handlers = new Set<TabMessageHandler>(onMessage ? [onMessage] : []);
  let channel: BroadcastChannel | undefined;

  const send = (envelope: Omit<Envelope, 'from'>) => channel?.postMessage({ ...envelope, from: tabId });
  const note = (id: string, isOpen: boolean) => {
    if (others.has(id) === isOpen) return;
    if (isOpen) others.add(id);
    else others.delete(id);
    // A new set each time: the receiver can tell the change by identity, and later changes don't
    // reach into it.
    onChange(new Set(others));
  };

  const receive = ({ data }: MessageEvent<Envelope>) => {
    if (data.to && data.to !== tabId) return;
    note(data.from, data.kind !== 'bye');
    // Only a greeting is answered. If `here` were too, two tabs would answer each other without
    // end.
    if (data.kind === 'hello') send({ kind: 'here', to: data.from });
    if (data.kind === 'message' && data.message) {
      // Runs over a copy, so a handler may add or remove handlers meanwhile.
      for (const handler of [...handlers]) handler(data.message, data.from);
    }
  };

  return {
    getTabId: () => tabId,
    getOtherTabs: () => others,
    hasOtherTabs: () => others.size > 0,
    initialize: () => {
      if (channel) return;
      channel = new BroadcastChannel(channelName);
      channel.addEventListener('message', receive);
      send({ kind: 'hello' });
    },
    postMessage: (message) => send({ kind: 'message', message }),
    registerMessageHandler: (handler) => {
      handlers.add(handler);
      return () => void handlers.delete(handler);
    },
    cleanup: () => {
      send({ kind: 'bye' });
      channel?.close();
      channel = undefined;
    },
  };
};
