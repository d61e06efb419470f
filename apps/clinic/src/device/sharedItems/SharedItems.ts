/** One thing that another application shared into this one. */
export type SharedItem = {
  /** The text that was shared; of a file, its address. */
  value: string;
  /** What the file and its sender say that it holds. */
  mimeTypes: readonly (string | null | undefined)[];
  fileName: string | null;
  /** Absent where only a text was shared. */
  readContent?: () => Promise<string>;
};

export type SharedItems = {
  /** Names the items that wait: other items have another key. Empty while there are none. */
  readKey: () => string;
  read: () => Promise<readonly SharedItem[]>;
  /** Forgets the items: the system hands them out again and again until then. */
  clear: () => void;
  /** Calls the listener when there may be other items; returns the remover. */
  subscribe: (listener: () => void) => () => void;
};
