/** What one copy of the application tells the others on this device. Anything that can be cloned. */
export type TabMessage = { type: string; [detail: string]: unknown };
export type TabMessageHandler = (message: TabMessage, fromTabId: string) => void;

export type TabTrackerOptions = { channelName: string; onMessage?: TabMessageHandler };

/** Knows the other browser tabs in which the application is open. A phone has none. */
export type TabTracker = {
  getTabId(): string;
  getOtherTabs(): ReadonlySet<string>;
  hasOtherTabs(): boolean;
  initialize(): void;
  postMessage(message: TabMessage): void;
  /** Returns the remover. */
  registerMessageHandler(handler: TabMessageHandler): () => void;
  cleanup(): void;
};

export const TAB_CHANNEL = 'app-tab-tracking';

/**
 * Runs a long work in one tab at a time. Resolves with true when it has begun here, and with false when another tab is
 * at it: then it begins here as soon as that one ends, is closed or suspended. `signal` ends the waiting.
 *
 * A tab that was suspended and comes back may find that another one has gone on: `lost` is aborted, and the work must
 * end. It begins here anew when it is this tab's turn again.
 */
export type RunInOneTab = (
  name: string,
  work: (lost: AbortSignal) => Promise<void>,
  signal: AbortSignal,
) => Promise<boolean>;
