/*
 * Builds blank metadata and a blank thumbnail that is queued for generation, as new objects on
 * each call, so that no two files share one.
 */
import { type FileMetadata, type FileThumbnail, ThumbnailStatus } from './vocabulary';

export const emptyMetadata = (): FileMetadata => ({
  takenAt: null,
  author: null,
  imageWidth: null,
  imageHeight: null,
  pageCount: null,
  durationMs: null,
});

export const emptyThumbnail = (): FileThumbnail => ({
  storagePath: null,
  mimeType: null,
  width: null,
  height: null,
  generationStatus: ThumbnailStatus.Queued,
});
