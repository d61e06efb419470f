export type PickedFile = { name: string; bytes: Uint8Array };

/**
 * Lets the user choose one file. `accepted` holds MIME types and, for browsers, endings such as ".vcf"; the user may
 * get around both. Resolves with null when nothing was chosen, and rejects when the file can't be read or is too long.
 */
export type PickFile = (accepted: readonly string[]) => Promise<PickedFile | null>;

/** A picked file that isn't read into memory, but copied by its address, however long it is. */
export type PickedAddress = {
  name: string;
  address: string;
  /** As the system tells it, which mostly goes by the name alone. */
  mimeType: string | null;
  size: number;
  /** The first bytes; fewer where the file is shorter. */
  readStart: (length: number) => Promise<Uint8Array>;
  /** Frees the address. Call it when the file has been copied. */
  letGo: () => void;
};

/** Resolves with an empty list when nothing was chosen. */
export type PickAddresses = (
  accepted: readonly string[],
  options?: { allowsSeveral?: boolean },
) => Promise<PickedAddress[]>;

/** More than a telephone full of contacts with their pictures; a film would fill the memory. */
const MAX_FILE_LENGTH = 300_000_000;

export const refuseTooLong = (length: number | undefined) => {
  if (length !== undefined && length > MAX_FILE_LENGTH) throw new Error(`A file of ${length} bytes is too long`);
};
