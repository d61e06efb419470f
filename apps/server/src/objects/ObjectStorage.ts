/** One part of an upload, which goes to an address of its own. */
export type PartPlace = { key: string; uploadId: string; partNumber: number; size: number };

export type Content = { size: number; etag: string };

/**
 * Where the bytes of files lie, by key: a folder, or a bucket of an S3 service. `origin` is the server as the caller
 * names it; `expiresAt` counts seconds since the epoch.
 */
export type ObjectStorage = {
  /** The origin of its addresses, unless they lead to this server. */
  origin?: string;
  /** The storage tells the server of each part that arrives; otherwise whoever sent them has to say so. */
  tellsOfParts: boolean;
  begin(key: string, contentType: string): Promise<string>;
  partAddress(part: PartPlace, expiresAt: number, origin: string): Promise<string>;
  /** The size of all that has arrived of an upload, and the ETag that the object will have. */
  arrived(key: string, uploadId: string): Promise<Content>;
  /** Joins the parts that have arrived into the object. */
  complete(key: string, uploadId: string): Promise<void>;
  abort(key: string, uploadId: string): Promise<void>;

  find(key: string): Promise<Content | undefined>;
  address(key: string, contentType: string, expiresAt: number, origin: string): Promise<string>;
  read(key: string): Promise<Buffer>;
  /** Returns the ETag. */
  write(key: string, content: Buffer, contentType: string): Promise<string>;
  remove(key: string): Promise<void>;
};
