/** The words that all pieces of the documents engine share. What is stored or compared is the lower-case value. */

export const TransferKind = { Upload: 'upload', Download: 'download' } as const;
export type TransferKind = (typeof TransferKind)[keyof typeof TransferKind];

/** `immediate`: somebody waits for it. It runs before all background work, and may take its place. */
export const Urgency = { Immediate: 'immediate', Delayed: 'delayed' } as const;
export type Urgency = (typeof Urgency)[keyof typeof Urgency];

export const TransferStatus = {
  Queued: 'queued',
  Processing: 'processing',
  Succeeded: 'succeeded',
  Failed: 'failed',
  Skipped: 'skipped',
  Paused: 'paused',
} as const;
export type TransferStatus = (typeof TransferStatus)[keyof typeof TransferStatus];

export const TransferErrorCode = {
  Denied: 'denied',
  NotFound: 'not_found',
  Network: 'network',
  Storage: 'storage',
  StalePlan: 'stale_plan',
  NoBytes: 'no_bytes',
  TooLarge: 'too_large',
  /** A proxy in front of the server lets no such file through. */
  Blocked: 'blocked',
  UnsupportedType: 'unsupported_type',
  DeviceStorageFull: 'device_storage_full',
  AwaitingUpload: 'awaiting_upload',
  Unknown: 'unknown',
} as const;
export type TransferErrorCode = (typeof TransferErrorCode)[keyof typeof TransferErrorCode];

/** A value of `nextEligibleAt`: the transfer never runs again by itself, only when it is explicitly resumed. */
export const PARKED_FOREVER = Number.MAX_SAFE_INTEGER;

/** A transfer: one for each file and direction, stored on the device. All times are milliseconds since the epoch. */
export type TransferRecord = {
  fileId: string;
  collection: string;
  kind: TransferKind;
  status: TransferStatus;
  urgency: Urgency;
  /** From 0 to 1 while it runs, 1 afterwards. */
  progress: number | null;
  error: string | null;
  errorCode: TransferErrorCode | null;
  numRetries: number;
  /** The downloaded copy stays on the device. */
  pinned: boolean;
  isExplicitlyRequested: boolean;
  sessionId: string | null;
  /** The earliest next attempt; null: now. */
  nextEligibleAt: number | null;
  updatedAt: number;
};

export type ListedTransfer = TransferRecord & {
  /** Given up: only an explicit retry runs it again. */
  deadLettered: boolean;
};

export type TransferOutcome = 'success' | 'retry' | 'skip' | 'failed';
export type TransferError = { code: TransferErrorCode; message: string };
export type TransferReport = TransferOutcome | { outcome: TransferOutcome; error?: TransferError };

export const ThumbnailStatus = {
  Queued: 'queued',
  Processing: 'processing',
  Succeeded: 'succeeded',
  Failed: 'failed',
} as const;
export type ThumbnailStatus = (typeof ThumbnailStatus)[keyof typeof ThumbnailStatus];

export type FileMetadata = {
  takenAt: string | null;
  author: string | null;
  imageWidth: number | null;
  imageHeight: number | null;
  pageCount: number | null;
  durationMs: number | null;
};

export type FileThumbnail = {
  storagePath: string | null;
  mimeType: string | null;
  width: number | null;
  height: number | null;
  generationStatus: ThumbnailStatus;
};

/** A row of `files` as the engine knows it. */
export type FileRecord = {
  id: string;
  organizationId: string | null;
  collection: string;
  storage: { provider: StorageProviderKind; bucket: string; path: string; url: string | null };
  mimeType: string | null;
  sizeBytes: number | null;
  contentHash: string | null;
  metadata: FileMetadata;
  thumbnail: FileThumbnail;
  uploadStatus: string | null;
};

export const StorageProviderKind = {
  SupabaseBucket: 'supabase-bucket',
  ExternalUrl: 'external-url',
  DirectS3: 'direct-s3',
} as const;
export type StorageProviderKind = (typeof StorageProviderKind)[keyof typeof StorageProviderKind];

/** One attempt at a transfer, for the collection's plugin. On an abort, the plugin throws an "AbortError". */
export type TransferRequest = {
  file: FileRecord;
  collection: string;
  signal: AbortSignal;
  onProgress: (fraction: number | null) => void;
};
export type UploadPlugin = { upload(request: TransferRequest): Promise<TransferReport> };
export type DownloadPlugin = { download(request: TransferRequest): Promise<TransferReport> };
