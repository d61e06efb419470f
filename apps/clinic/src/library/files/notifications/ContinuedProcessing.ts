import type { CompletionMessage } from './completionMessage';

/** What some systems offer: work that people started goes on after they left the application, with visible progress. */
export type ContinuedProcessing = {
  isSupported(): boolean;
  /** Resolves with the task's identifier; null: the system doesn't take it. */
  start(task: { title: string; subtitle: string }): Promise<string | null>;
  update(identifier: string, progress: { fraction: number; subtitle: string }): void;
  finish(identifier: string, message: CompletionMessage | null): void;
  /** Calls `listener` when the system has ended a task. Returns a function that unsubscribes it. */
  addExpiredListener(listener: (identifier: string) => void): () => void;
};

/** Android and browsers have no such thing. On iOS it takes a native module, which the application doesn't have. */
export const ContinuedProcessing: ContinuedProcessing = {
  isSupported: () => false,
  start: async () => null,
  update: () => {},
  finish: () => {},
  addExpiredListener: () => () => {},
};
