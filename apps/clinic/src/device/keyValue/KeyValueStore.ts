/** A named store on the device. Reading and writing are immediate. */
export type KeyValueStore = {
  getString(key: string): string | undefined;
  set(key: string, value: string): void;
  remove(key: string): void;
  /** Calls the listener when another browser tab has changed the key. A phone has no tabs. */
  onOtherTabsChange(key: string, listener: () => void): void;
};
