import type { SharedFile } from '../shareSheet/ShareSheet';

export type FileOpening = {
  /** Shows a text in the new tab until the file is there. Phones open nothing before that. */
  showStatus(text: string): void;
  /** "saved": a browser can't show such a file, and has put it among the downloads. */
  show(file: SharedFile): Promise<'opened' | 'saved'>;
  /** Closes the new tab, since the file didn't come. */
  giveUp(): void;
};

/**
 * Opens a file outside of the application. Called by the press itself, while the file may still be on its way: browsers
 * open no tab later.
 */
export type BeginOpeningFile = (mimeType: string | null) => FileOpening;
