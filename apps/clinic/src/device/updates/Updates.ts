/** Script code that runs in place of that which came with the installed application. */
export type Bundle = {
  id: string;
  /** "ROLLBACK": back to an earlier one. */
  status: 'UPDATE' | 'ROLLBACK';
  /** Back to the code that the installed application brought. */
  isBuiltIn: boolean;
  shouldForceUpdate: boolean;
  message: string | null;
  /** Fetches it for the next start. False if it won't run then. */
  download(): Promise<boolean>;
};

export type Launch = {
  status: 'UNCHANGED' | 'UPDATE_APPLIED' | 'RECOVERED';
  bundleId: string;
  crashedBundleId?: string;
};

/** Fetches bundles and runs them from the next start on. It recovers by itself from one that crashes. */
export type BundleUpdater = {
  start(settings: { baseURL: string; onLaunch(launch: Launch): void; onError(error: unknown): void }): void;
  /** The channel that the installed application was built for; empty if for none. */
  builtInChannel: string;
  channel(): string;
  /** Whether a bundle of another channel was installed. */
  isChannelSwitched(): boolean;
  resetChannel(): Promise<void>;
  /** Decides on who gets a bundle that only some devices shall have. */
  cohort(): string;
  setCohort(cohort: string): void;
  /** Null if there is nothing to do. Some failures reach `onError`, others are thrown. */
  check(channel: string, onError: (error: unknown) => void): Promise<Bundle | null>;
  /** From 0 to 1, of any bundle that is being fetched. Returns the remover. */
  onProgress(listener: (progress: number) => void): () => void;
  /** Starts the application anew, with the bundle that was fetched last. */
  reload(): Promise<void>;
};

export type StoreUpdater = {
  check(): Promise<{ updateAvailable: boolean; storeVersion?: string; serverUpdateType?: 'FLEXIBLE' | 'IMMEDIATE' }>;
  /** Opens the store's own screens; false if they didn't open. Without an argument, the store chooses the kind. */
  start(isImmediate?: boolean): Promise<boolean>;
};

/**
 * Packages of the whole application, in one folder that the system may empty. Callers know them by name, not by path.
 */
export type Packages = {
  /** The processors' instruction sets that the device understands. */
  abis: readonly string[];
  createFolder(): void;
  /** Null if there is no folder. */
  list(): string[] | null;
  /** Null if there is no such file. */
  size(name: string): number | null;
  remove(name: string): void;
  rename(name: string, newName: string): void;
  /** A file's bytes, piece by piece. */
  read(name: string): Iterable<Uint8Array>;
  freeSpace(): number;
  /**
   * Fetches the rest of a file, from a byte on, and tells how many bytes it has. False if it was stopped before the
   * end. An answer that refuses is an error which says "HTTP" and the status.
   */
  download(url: string, name: string, offset: number, onWritten: (bytes: number) => void): Promise<boolean>;
  /** Opens the system's installer, where people confirm. */
  install(name: string): Promise<void>;
};

export type Updates = { bundles: BundleUpdater; store: StoreUpdater; packages: Packages };
