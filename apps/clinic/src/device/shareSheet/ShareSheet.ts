export type SharedFile = {
  /** Of a stored file, which has its name already on phones. */
  address: string;
  name: string;
  mimeType: string | null;
};

export type ShareSheet = {
  /** Browsers on computers often have none. */
  isAvailable: boolean;
  /** Lets the user hand a text on to another application. Closed without one, it ends like any other time. */
  open(message: string, url?: string): Promise<void>;
  /** Some browsers share nothing but texts. */
  takesFiles: boolean;
  /**
   * The same for a file; a browser's sheet that is closed without one ends with an "AbortError". Browsers refuse most
   * types, and want a press shortly before: else it is a "NotAllowedError".
   */
  openFile(file: SharedFile): Promise<void>;
};
