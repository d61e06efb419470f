/*
 * Gathers what the summary needs and leaves the arithmetic to `summarize`. The engine's transfers
 * come first, because they decide which file sizes and upload statuses to query. Errors of those
 * two queries are absorbed, while an error of the engine rejects the whole call.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { readUploadStatuses } from '../cache/readUploadStatuses';
import type { DocumentsEngineApi } from '../createDocumentsEngineApi';
import { TransferKind } from '../vocabulary';
import { isUnderWay, selectFailedTransfers, summarize, type TransferSummary } from './TransferSummary';

type Db = Kysely<ClinicDatabase>;

const readSizes = async (db: Db, fileIds: readonly string[]): Promise<ReadonlyMap<string, number>> => {
  if (!fileIds.length) return new Map();
  const rows = await db.selectFrom('files').select(['id', 'size_bytes']).where('id', 'in', fileIds).execute();
  // Files of unknown size are left out, not entered as 0, so that `summarize` doesn't take them
  // for measured ones.
  return new Map(rows.flatMap(({ id, size_bytes }) => (size_bytes === null ? [] : [[id, Number(size_bytes)]])));
};

/**
 * Ids without a known status don't count as confirmed, so their failed downloads stay hidden.
 */
const readConfirmed = async (db: Db, fileIds: readonly string[]): Promise<ReadonlySet<string>> => {
  if (!fileIds.length) return new Set();
  const statuses = await readUploadStatuses(db, fileIds);
  return new Set(fileIds.filter((id) => statuses.get(id) === 'succeeded'));
};

/** Sums up all transfers. If the files' rows can't be read, it is less exact, but still has the failed ones. */
export const readTransferSummary = async (
  db: Db,
  engine: Pick<DocumentsEngineApi, 'listTransfers' | 'pausedKinds'>,
): Promise<TransferSummary> => {
  const [transfers, pausedKinds] = await Promise.all([engine.listTransfers(), engine.pausedKinds()]);
  const underWay = transfers.filter(isUnderWay).map(({ fileId }) => fileId);
  // Uploads aren't looked up, since `selectFailedTransfers` keeps them regardless of confirmation.
  const deadDownloads = transfers
    .filter(({ kind, deadLettered }) => deadLettered && kind === TransferKind.Download)
    .map(({ fileId }) => fileId);
  // The fallbacks differ on purpose: without sizes the fraction becomes the mean progress, and
  // without statuses all dead downloads are taken as confirmed, so that none disappears.
  const [sizes, confirmed] = await Promise.all([
    readSizes(db, underWay).catch(() => new Map<string, number>()),
    readConfirmed(db, deadDownloads).catch(() => new Set(deadDownloads)),
  ]);
  const summaryOf = (kind: TransferKind) => summarize(transfers, kind, sizes, pausedKinds.includes(kind));
  return {
    uploads: summaryOf(TransferKind.Upload),
    downloads: summaryOf(TransferKind.Download),
    failed: selectFailedTransfers(transfers, confirmed),
    ready: true,
  };
};
