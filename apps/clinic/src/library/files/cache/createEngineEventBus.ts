import type { GcReason } from './planGarbageCollection';

export type EngineEvent =
  | { type: 'gc:swept'; reason?: GcReason; footprintBytes: number; budgetBytes: number }
  | { type: 'cache:quota_exceeded'; recovered: boolean; requestedBytes: number }
  | { type: 'cache:usage_unactionable'; usageBytes: number; footprintBytes: number };

export type EngineEventBus = {
  emit(event: EngineEvent): void;
  /** Returns what ends the subscription. */
  subscribe(listener: (event: EngineEvent) => void): () => void;
};

export const createEngineEventBus = (): EngineEventBus => {
  const listeners = new Set<(event: EngineEvent) => void>();
  return {
    emit: (event) => {
      for (const listener of listeners) {
        try {
          listener(event);
        } catch {
          // Who only watches must not disturb what happens.
        }
      }
    },
    subscribe: (listener) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
};
