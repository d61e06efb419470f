/** A named store on the device. Reading and writing are immediate. */
export type KeyValueStore = {
  getString(key: string): string | undefined;
  set(key: string, value: string): void;
  remove(key: string): void;
  /** Calls the listener when this process changes the key; returns the remover. */
  subscribe(key: string, listener: () => void): () => void;
};
