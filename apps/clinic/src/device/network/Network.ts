export type NetworkState = {
  /** False only when the device is sure of it: an unknown state counts as online. */
  isReachable: boolean;
  isCellular: boolean;
};

export type Network = {
  read(): Promise<NetworkState>;
  /** Calls the listener at every change; returns the remover. */
  subscribe(listener: (state: NetworkState) => void): () => void;
};
