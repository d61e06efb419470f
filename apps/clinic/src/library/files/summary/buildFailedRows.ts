/*
 * Turns failed transfers into rows ready for display, one for each and in the same order. It reads
 * nothing itself: names and thumbnails come in as maps, and a file missing from them still gets a
 * row with a fallback name.
 */
import { PROFILE_PICTURE_COLLECTION } from '@quorvelane/domain/fileCollections';
import { splitDocumentName } from '../documentNames';
import type { ThumbnailSource } from '../ThumbnailSource';
import { transferKey } from '../transferRules';
import type { TransferKind, TransferRecord } from '../vocabulary';
import { isKnownTransferErrorCode, transferErrorMessage } from './transferErrorMessage';

export type FailedTransferRow = {
  fileId: string;
  kind: TransferKind;
  /**
   * Built from file and kind, since an upload and a download of one file can both be listed.
   */
  rowKey: string;
  name: string;
  message: string;
  /** The technical reason, where there is no better one. */
  detail: string | null;
  thumbnail: ThumbnailSource;
};

/**
 * Used only when the document's name has no stem. Other collections fall through to the general
 * name for an unknown file.
 */
const COLLECTION_NAMES: Readonly<Record<string, string>> = { [PROFILE_PICTURE_COLLECTION]: 'صورة شخصية' };

/** The keys of `names` and `thumbnails` are file ids. */
export const buildFailedRows = (
  failed: readonly TransferRecord[],
  names: ReadonlyMap<string, string | null>,
  thumbnails: ReadonlyMap<string, Omit<ThumbnailSource, 'collection'>>,
): FailedTransferRow[] =>
  failed.map(({ fileId, kind, collection, error, errorCode }) => ({
    fileId,
    kind,
    rowKey: transferKey(fileId, kind),
    name: splitDocumentName(names.get(fileId)).stem || COLLECTION_NAMES[collection] || 'ملف غير معروف',
    message: transferErrorMessage(errorCode),
    detail: isKnownTransferErrorCode(errorCode) ? null : error,
    thumbnail: { ...thumbnails.get(fileId), collection },
  }));
