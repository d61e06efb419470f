import type { Readable } from 'node:stream';

export type Part = { partNumber: number; size: number /** MD5, as S3 has it. */; etag: string };

/** One part of an upload, which goes to an address of its own. */
export type PartPlace = { key: string; uploadId: string; partNumber: number; size: number };

/** How an object is handed out. */
export type Delivery = { contentType: string /** Seconds since the epoch. */; expiresAt: number };

/**
 * Where the bytes of files lie, by key: a folder, or a bucket of an S3 service. What is there, and whose it is, stands
 * in the database.
 */
export type ObjectStorage = {
  /** The storage tells the server when a part has arrived; otherwise only `parts` does. */
  tellsOfArrivals: boolean;
  begin(key: string, contentType: string): Promise<string>;
  /** `origin`: the server as the caller names it. */
  partAddress(part: PartPlace, origin: string): Promise<string>;
  /** What has arrived of an upload, in order; empty when there is no such upload. */
  parts(key: string, uploadId: string): Promise<Part[]>;
  /** Makes the object of its parts, which are gone then. */
  complete(key: string, uploadId: string, parts: readonly Part[]): Promise<void>;
  abort(key: string, uploadId: string): Promise<void>;

  address(key: string, delivery: Delivery, origin: string): Promise<string>;
  write(key: string, content: Buffer, contentType: string): Promise<void>;
  read(key: string): Promise<Readable>;
  remove(key: string): Promise<void>;
};
