/*
 * Reads the phone's network state on request or at each change, and reduces both kinds of report
 * to the same two facts.
 */
import {
  addNetworkStateListener,
  getNetworkStateAsync,
  NetworkStateType,
  type NetworkState as Report,
} from 'expo-network';
import type { Network, NetworkState } from './Network';

export type { Network, NetworkState };

/**
 * A report without isInternetReachable compares undefined with false, and so gives true.
 */
const describe = ({ isInternetReachable, type }: Report): NetworkState => ({
  isReachable: isInternetReachable !== false,
  isCellular: type === NetworkStateType.CELLULAR,
});

export const network: Network = {
  read: async () => describe(await getNetworkStateAsync()),
  subscribe: (listener) => {
    const subscription = addNetworkStateListener((report) => listener(describe(report)));
    return () => subscription.remove();
  },
};
