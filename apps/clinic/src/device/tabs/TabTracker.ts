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
