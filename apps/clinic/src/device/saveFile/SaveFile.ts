/**
 * Saves a file where the user wants it; text is written as UTF-8. Resolves with false when no place was chosen, and
 * nothing was saved.
 */
export type SaveFile = (data: string | Uint8Array, fileName: string, mimeType: string) => Promise<boolean>;
