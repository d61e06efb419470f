import type { GcReason } from './planGarbageCollection';

export type EngineEvent =
  | { type: 'gc:swept'; reason?: GcReason; footprintBytes: number; budgetBytes: number }
  | { type: 'cache:quota_exceeded'; recovered: boolean; requestedBytes: number }
  | { type: 'cache:usage_unactionable'; usageBytes: number; footprintBytes: number };

export type EngineEventBus = {
  emit(event: EngineEvent): void;
  /** Returns a function that ends the subscription. */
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
          // Listeners only watch: their errors must disturb neither the engine nor other listeners.
        }
      }
    },
    subscribe: (listener) => {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
};
