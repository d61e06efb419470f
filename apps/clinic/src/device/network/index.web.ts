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
    const tell = () => listener(describe());
    globalThis.addEventListener?.('online', tell);
    globalThis.addEventListener?.('offline', tell);
    return () => {
      globalThis.removeEventListener?.('online', tell);
      globalThis.removeEventListener?.('offline', tell);
    };
  },
};
