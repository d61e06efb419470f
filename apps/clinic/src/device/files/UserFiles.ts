/** Files by key, as in "profile_picture/<file id>". A file is there whole or not at all. */
export type FileSystem = {
  /** Null: there is no such file. */
  stat(key: string): Promise<{ size: number } | null>;
  /** An address for image views and for what else opens files; null when there is no such file. */
  uri(key: string): Promise<string | null>;
  /** The file's path for `device/transfers`, also before there is a file. */
  path(key: string): string;
  readable(key: string): Promise<ReadableStream<Uint8Array>>;
  /** The file is there once the stream is closed. */
  writable(key: string): Promise<WritableStream<Uint8Array>>;
  /** Copies what lies at an address, such as a picked photo, over the former file. Resolves with its size. */
  copyFrom(key: string, source: string): Promise<number>;
  remove(key: string): Promise<void>;
  /** The keys directly below a prefix. */
  list(prefix?: string): Promise<string[]>;
};

/** Small texts by key. */
export type TextStore = {
  get(key: string): Promise<string | undefined>;
  /** All of them at once: a browser would take as many steps as there are keys. */
  entries(): Promise<[key: string, text: string][]>;
  /** Reads and writes in one step, between which no other tab comes. Undefined removes the key. */
  update(key: string, change: (text: string | undefined) => string | undefined): Promise<void>;
  /** Calls the listener when another tab of this browser has changed something; returns the remover. */
  onOtherTabsChange(listener: () => void): () => void;
};

/** All that the documents engine keeps of one user: one deletion removes it. */
export type UserFiles = {
  attachments: FileSystem;
  renditions: FileSystem;
  /** Copies under names that people know, for other applications. Null in browsers, which need none. */
  staging: FileSystem | null;
  transfers: TextStore;
  parts: TextStore;
  /** Null: the device doesn't say. */
  freeSpace(): Promise<number | null>;
  /** Later calls fail, so that nothing that comes late writes again what was wiped. */
  close(): Promise<void>;
};

export type OpenUserFiles = (userId: string) => UserFiles;

/** `failed` names what could not be removed. */
export type PurgeAttachmentsForUser = (userId: string) => Promise<{ filesRemoved: number; failed: string[] }>;
