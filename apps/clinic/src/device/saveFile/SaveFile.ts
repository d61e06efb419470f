/**
 * Saves a file where the user wants it; text is written as UTF-8. Resolves with false when no place was chosen, and
 * nothing was saved.
 */
export type SaveFile = (data: string | Uint8Array, fileName: string, mimeType: string) => Promise<boolean>;

/** A new file in a folder of the user's. */
export type NewFile = {
  /** Copies a stored file into it, however large. */
  fill(address: string): Promise<void>;
  remove(): void;
};

/** Where stored files go that the user wants among their own. */
export type Downloads =
  /** The browser asks for the place, shows the progress and tells the end. Resolves when it takes the next one. */
  | { kind: 'browser'; save(address: string, fileName: string): Promise<void> }
  | {
      kind: 'folder';
      /** Null when the user chooses none. The application may write there from now on, also after a restart. */
      choose(): Promise<string | null>;
      /** Throws when the folder can't be used any more. */
      createFile(folder: string, fileName: string, mimeType: string): NewFile;
    }
  | 'unsupported';
