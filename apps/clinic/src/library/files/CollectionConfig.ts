import type { FileSystem } from '#/device/files/UserFiles';
import type { PipelineSource, PipelineStage } from './pipeline/runPipeline';
import type { RetentionPolicy } from './transferRules';
import type { DownloadPlugin, FileRecord, StorageProviderKind, UploadPlugin, Urgency } from './vocabulary';

export const ReferenceKind = { Column: 'column', Association: 'association', Remote: 'remote' } as const;
export type ReferenceKind = (typeof ReferenceKind)[keyof typeof ReferenceKind];

/** How rows of files reach the device. */
export const SyncRealm = { PowerSync: 'powersync', RemoteApi: 'remote-api' } as const;
export type SyncRealm = (typeof SyncRealm)[keyof typeof SyncRealm];

export const AccessClass = {
  LazyOrgScoped: 'lazy-org-scoped',
  EagerBroadLongTtl: 'eager-broad-longTTL',
} as const;
export type AccessClass = (typeof AccessClass)[keyof typeof AccessClass];

export const ThumbnailPolicy = {
  None: 'none',
  ClientStored: 'client-stored',
  TransformOnRead: 'transform-on-read',
} as const;
export type ThumbnailPolicy = (typeof ThumbnailPolicy)[keyof typeof ThumbnailPolicy];

export type CacheCooperation = {
  /** Whether the device has the bytes already, so that nothing needs to be downloaded. */
  isFresh(file: FileRecord): Promise<boolean>;
  onUploaded(file: FileRecord): Promise<void>;
};

/** A collection is a kind of files, such as profile pictures: this is all that the engine knows of it. */
export type CollectionConfig = {
  id: string;
  filesTable: string;
  syncRealm: SyncRealm;
  accessClass: AccessClass;
  thumbnailPolicy: ThumbnailPolicy;
  storageProvider: { kind: StorageProviderKind; getDisplayUrl(file: FileRecord): string };
  fileSystem: FileSystem;
  referenceResolver: { resolveFile(reference: { kind: ReferenceKind; id: string }): Promise<FileRecord | null> };
  uploadPlugin: UploadPlugin;
  downloadPlugin: DownloadPlugin;
  cache?: CacheCooperation;
  bucket: string;
  pathStrategy(file: FileRecord): string;
  /** The limit for uploads; null: none. */
  sizeLimitBytes: number | null;
  /** The types that may be uploaded, as in "image/png" or "image/*"; null or empty: all. */
  mimeAllowlist: readonly string[] | null;
  /** Transfers with a higher priority run first. */
  defaultPriority: number;
  defaultUrgency: Urgency;
  /** The stages that run before an upload, and after a download. */
  pipeline: { upload: readonly PipelineStage[]; download: readonly PipelineStage[] };
  retention: RetentionPolicy;
  /** The file's bytes for the stages of an upload. */
  openSource?: (file: FileRecord) => Promise<PipelineSource | null>;
};
