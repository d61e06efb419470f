import { DAY_MS } from '@quorvelane/domain/durations';
import { perStore } from '../store/perStore.ts';

/** From where people work whose accounts are older than two weeks: a new device there is most likely a colleague's. */
export const networksAtWorkOf = perStore(() => {
  const lastSeen = new Map<string, number>();
  return {
    note: (network: string): void => {
      const now = Date.now();
      lastSeen.delete(network);
      lastSeen.set(network, now);
      // The oldest stand first.
      for (const [oldest, at] of lastSeen) {
        if (now - at < DAY_MS) return;
        lastSeen.delete(oldest);
      }
    },
    has: (network: string): boolean => Date.now() - (lastSeen.get(network) ?? 0) < DAY_MS,
  };
});
