export type SharedFile = {
  /** The address of a stored file. On phones that file must already have the name. */
  address: string;
  name: string;
  mimeType: string | null;
};

export type ShareSheet = {
  /** Browsers on computers often have none. */
  isAvailable: boolean;
  /**
   * Lets the user hand a text on to another application. Also resolves when the sheet is closed without choosing one.
   */
  open(message: string, url?: string): Promise<void>;
  /** Some browsers share nothing but texts. */
  takesFiles: boolean;
  /**
   * The same for a file; a browser's sheet that is closed without one ends with an "AbortError". Browsers refuse most
   * types, and want a press shortly before: else it is a "NotAllowedError".
   */
  openFile(file: SharedFile): Promise<void>;
};
