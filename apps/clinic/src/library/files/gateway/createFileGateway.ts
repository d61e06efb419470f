import { APP_COLLECTIONS, collectionSpec } from '@quorvelane/domain/fileCollections';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { isAmong } from '#/library/data/isAmong';
import { emptyMetadata, emptyThumbnail } from '../emptyFileParts';
import { type FileRecord, StorageProviderKind, TransferKind, type TransferRecord } from '../vocabulary';
import { createReflectCoalescer } from './createReflectCoalescer';
import { toUploadStatus } from './toUploadStatus';
import { writeReflectedStatus } from './writeReflectedStatus';

const COALESCE_MS = 1000;

/** Guards against path traversal: the id becomes part of a path, and anybody in the clinic can write such a row. */
const leadsElsewhere = (fileId: string) => /[/\\]|\.\./.test(fileId);

export type StoredFile = Pick<TransferRecord, 'fileId' | 'collection'>;

/** The files that the server doesn't have, whichever device has their bytes. */
export const listUnfinishedUploads = async (db: Kysely<ClinicDatabase>): Promise<StoredFile[]> => {
  const rows = await db
    .selectFrom('files')
    .select(['id', 'collection'])
    .where('collection', 'in', Object.keys(APP_COLLECTIONS))
    .where('upload_status', 'in', ['queued', 'processing', 'failed'])
    .where('deleted_at', 'is', null)
    .execute();
  return rows.map(({ id, collection }) => ({ fileId: id, collection: String(collection) }));
};

/** All that the documents engine reads and writes of the tables `files` and `patient_documents`. */
export const createFileGateway = (
  db: Kysely<ClinicDatabase>,
  { coalesceMs = COALESCE_MS }: { coalesceMs?: number } = {},
) => {
  const uploads = createReflectCoalescer({
    delayMs: coalesceMs,
    write: (fileId, intent) => writeReflectedStatus(db, fileId, intent),
  });

  return {
    /** Null for a file that is gone, or can't be transferred. */
    getFile: async (fileId: string): Promise<FileRecord | null> => {
      if (leadsElsewhere(fileId)) return null;
      const row = await db
        .selectFrom('files')
        .selectAll()
        .where('id', '=', fileId)
        .where('deleted_at', 'is', null)
        .executeTakeFirst();
      const spec = collectionSpec(row?.collection ?? null);
      if (!row?.storage_path || !spec || !(row.organization_id || row.owner_user_id)) return null;
      return {
        id: row.id,
        organizationId: row.organization_id,
        collection: spec.id,
        storage: {
          provider: StorageProviderKind.SupabaseBucket,
          bucket: row.storage_bucket ?? spec.bucket,
          path: row.storage_path,
          url: null,
        },
        mimeType: row.mime_type,
        sizeBytes: row.size_bytes,
        contentHash: row.content_hash,
        metadata: emptyMetadata(),
        thumbnail: emptyThumbnail(),
        uploadStatus: row.upload_status,
      };
    },

    listUnfinishedUploads: () => listUnfinishedUploads(db),

    /**
     * Those of these files that the server doesn't have, and the user may send. The server has lost what this device
     * once fetched, and whoever sent it may never come back.
     */
    listLostFiles: async (userId: string, fileIds: readonly string[]): Promise<string[]> => {
      if (fileIds.length === 0) return [];
      const rows = await db
        .selectFrom('files')
        .select('id')
        .where(isAmong('id', fileIds))
        // Not "processing": a colleague's device sends it.
        .where('upload_status', 'in', ['queued', 'failed'])
        .where('deleted_at', 'is', null)
        .where(({ eb, or, exists, selectFrom }) =>
          or([
            eb('owner_user_id', '=', userId),
            exists(
              selectFrom('resolved_permissions')
                .select('id')
                .whereRef('resolved_permissions.organization_id', '=', 'files.organization_id')
                .where('user_id', '=', userId)
                .where('resource', '=', 'patients')
                .where('action', '=', 'edit'),
            ),
          ]),
        )
        .execute();
      return rows.map(({ id }) => id);
    },

    /** Stores what an attempt has found out about a file. Only its size is kept. */
    applyFilePatch: async (fileId: string, { sizeBytes }: Partial<FileRecord>): Promise<void> => {
      if (sizeBytes === undefined || sizeBytes === null) return;
      await db.updateTable('files').set({ size_bytes: sizeBytes }).where('id', '=', fileId).execute();
    },

    /** Writes an upload's status into the clinic's rows. Resolves before that, unless the upload has ended. */
    reflectTransfer: async (fileId: string, kind: TransferKind, transfer: TransferRecord): Promise<void> => {
      if (kind !== TransferKind.Upload) return;
      const { error, numRetries } = transfer;
      await uploads.submit(fileId, { status: toUploadStatus(transfer), error: error ?? null, numRetries });
    },

    flushReflected: uploads.flush,
  };
};

export type FileGateway = ReturnType<typeof createFileGateway>;
