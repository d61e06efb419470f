import type { TextStore } from '#/device/files/UserFiles';

/** A multipart upload that the server keeps open for a file. */
export type PartLedgerEntry = {
  uploadId: string;
  key: string;
  sizeBytes: number;
  contentType: string;
  partSize: number;
  parts: { url: string }[];
  /** The numbers of the parts that have arrived, counted from 1. */
  completed: number[];
  /** When its presigned URLs expire, in milliseconds since the epoch. */
  expiresAt: number;
};

export type PartLedger = {
  get(fileId: string): Promise<PartLedgerEntry | null>;
  put(fileId: string, entry: PartLedgerEntry): Promise<void>;
  /** Notes a part that has arrived, unless the entry is gone or belongs to another upload by now. */
  complete(fileId: string, uploadId: string, part: number): Promise<void>;
  delete(fileId: string): Promise<void>;
};

const parse = (text: string | undefined): PartLedgerEntry | null => (text ? JSON.parse(text) : null);

/** Remembers multipart uploads over restarts, so that the next attempt sends only the missing parts. */
export const createNativePartLedger = (parts: TextStore): PartLedger => ({
  get: async (fileId) => parse(await parts.get(fileId)),
  put: (fileId, entry) => parts.update(fileId, () => JSON.stringify(entry)),
  complete: (fileId, uploadId, part) =>
    parts.update(fileId, (text) => {
      const entry = parse(text);
      if (entry?.uploadId !== uploadId) return text;
      return JSON.stringify({ ...entry, completed: [...entry.completed, part] });
    }),
  delete: (fileId) => parts.update(fileId, () => undefined),
});
