/*
 * Looks up the documents behind the failed transfers and passes their names and thumbnails to
 * `buildFailedRows`. A failed query counts as no documents, so the rows still appear under
 * fallback names.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import type { TransferRecord } from '../vocabulary';
import { buildFailedRows, type FailedTransferRow } from './buildFailedRows';

/**
 * Called only with at least one transfer, so the `in` list is never empty.
 */
const readDocuments = (db: Kysely<ClinicDatabase>, failed: readonly TransferRecord[]) =>
  db
    .selectFrom('patient_documents')
    .select([
      'file_id',
      'name',
      'thumbnail_base64',
      'thumbnail_mime_type',
      'thumbnail_width',
      'thumbnail_height',
      'mime_type',
    ])
    .where(
      'file_id',
      'in',
      failed.map(({ fileId }) => fileId),
    )
    .execute();

/** The failed transfers, under the names that people gave to the documents. */
export const readFailedRows = async (
  db: Kysely<ClinicDatabase>,
  failed: readonly TransferRecord[],
): Promise<FailedTransferRow[]> => {
  // Without the names, people can still retry the transfers.
  const documents = failed.length ? await readDocuments(db, failed).catch(() => []) : [];
  // Drops documents without a file id, which could not be matched to a transfer. If two documents
  // share a file id, the later one wins in both maps.
  const named = documents.flatMap(({ file_id, name, ...thumbnail }) => (file_id ? { file_id, name, thumbnail } : []));
  return buildFailedRows(
    failed,
    new Map(named.map(({ file_id, name }) => [file_id, name])),
    new Map(named.map(({ file_id, thumbnail }) => [file_id, thumbnail])),
  );
};
