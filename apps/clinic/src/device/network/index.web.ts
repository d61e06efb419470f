/*
 * Takes the browser's own online flag as the network state, and reads it anew at each "online" or
 * "offline" event. Where the browser's globals are absent, it reports online and subscribing does
 * nothing.
 */
import type { Network, NetworkState } from './Network';

export type { Network, NetworkState };

/** A server on this very machine is there without any network. */
const isServedLocally = () => /^(localhost|127\.0\.0\.1|\[::1\])$/.test(globalThis.location?.hostname ?? '');

const describe = (): NetworkState => ({
  isReachable: globalThis.navigator?.onLine !== false || isServedLocally(),
  isCellular: false,
});

export const network: Network = {
  read: async () => describe(),
  subscribe: (listener) => {
    // Kept in a constant, since removal needs the same function that was added.
    const notify = () => listener(describe());
    globalThis.addEventListener?.('online', notify);
    globalThis.addEventListener?.('offline', notify);
    return () => {
      globalThis.removeEventListener?.('online', notify);
      globalThis.removeEventListener?.('offline', notify);
    };
  },
};
