import type { UploadChange, UploadTransaction } from '@quorvelane/domain/upload';
import { inSteps } from '#/utils/inSteps';
import { startPacking } from './startPacking';

/** Compressed in chunks of this size, so that no step blocks the screen for long. */
const PIECE_LENGTH = 65_536;

/**
 * The input of `sync.upload` as the API client would write it, gzipped. An import of thousands of patients is one
 * transaction of many megabytes, so it is written in chunks: the screen would freeze otherwise.
 */
export const packTransactions = async (
  transactions: readonly UploadTransaction[],
  sentOf: (change: UploadChange) => UploadChange,
) => {
  const packer = await startPacking();
  const encoder = new TextEncoder();
  let unpackedBytes = 0;
  let waiting = '{"json":{"transactions":[';
  const pack = () => {
    const piece = encoder.encode(waiting);
    packer.add(piece);
    unpackedBytes += piece.length;
    waiting = '';
  };
  for (const [index, { id, client_db_id, changes }] of transactions.entries()) {
    const empty = JSON.stringify({ id: id ?? null, client_db_id, changes: [] });
    waiting += `${index > 0 ? ',' : ''}${empty.slice(0, -']}'.length)}`;
    await inSteps(changes, (change, place) => {
      waiting += `${place > 0 ? ',' : ''}${JSON.stringify(sentOf(change))}`;
      if (waiting.length >= PIECE_LENGTH) pack();
    });
    waiting += ']}';
  }
  waiting += ']}}';
  pack();
  return { packed: await packer.finish(), unpackedBytes };
};
