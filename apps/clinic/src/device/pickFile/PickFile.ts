export type PickedFile = { name: string; bytes: Uint8Array };

/**
 * Lets the user choose one file. `accepted` holds MIME types and, for browsers, endings such as ".vcf"; the user may
 * get around both. Resolves with null when nothing was chosen, and rejects when the file can't be read.
 */
export type PickFile = (accepted: readonly string[]) => Promise<PickedFile | null>;
