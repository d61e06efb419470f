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
  /** The device has the bytes already: nothing is downloaded. */
  isFresh(file: FileRecord): Promise<boolean>;
  onUploaded(file: FileRecord): Promise<void>;
};

/** All that the engine knows of one kind of files. */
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
  /** Of uploads; null: none. */
  sizeLimitBytes: number | null;
  /** Of uploads, as in "image/png" or "image/*"; null or empty: all. */
  mimeAllowlist: readonly string[] | null;
  /** The higher runs first. */
  defaultPriority: number;
  defaultUrgency: Urgency;
  /** What runs before an upload, and after a download. */
  pipeline: { upload: readonly PipelineStage[]; download: readonly PipelineStage[] };
  retention: RetentionPolicy;
  /** The file's bytes for the stages of an upload. */
  openSource?: (file: FileRecord) => Promise<PipelineSource | null>;
};
