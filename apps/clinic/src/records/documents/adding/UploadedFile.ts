/** A file that somebody offers: picked, photographed, pasted or dropped. */
export type UploadedFile = {
  /** Where its bytes can be read: a local file, or an object URL in browsers. */
  uri: string;
  name: string;
  mimeType: string;
  /** 0 when the source doesn't say. */
  size: number;
  type: 'image' | 'document';
  /** The browser's own file, which also tells when a photo was taken. */
  fileInstance?: File;
};

export type UploadRejectionReason = 'unsupported_type' | 'too_large' | 'device_storage_full' | 'stage_failed';
export type UploadRejection = { name: string; reason: UploadRejectionReason };
