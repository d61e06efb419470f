import type { RefusedChange, UploadChange, UploadTransaction } from '@quorvelane/domain/upload';
import { makeReader } from '../../rights/makeReader.ts';
import type { Services } from '../../services.ts';
import { applyTransaction } from './applyTransaction.ts';
import { describeRefusal } from './describeRefusal.ts';
import { Refusal } from './Refusal.ts';
import { uploadQueues } from './uploadQueues.ts';

/** A refused transaction refuses each of its changes, for the reason of the one that did not pass. */
const refusalsOf = (services: Services, userId: string, transaction: UploadTransaction) => {
  const reader = makeReader(services, userId);
  const refuse = (refusal: Refusal, changes: UploadChange[]) => {
    const message = describeRefusal(services.rows, reader, refusal, changes);
    return changes.map((change) => ({ change, code: refusal.code, message }));
  };
  try {
    const putAside = services.store.transaction(() => applyTransaction(services, userId, transaction, { reader }));
    return putAside.flatMap((refusal) => refuse(refusal, [refusal.change]));
  } catch (error) {
    if (error instanceof Refusal) return refuse(error, transaction.changes);
    throw error;
  }
};

/** Applies a transaction, or keeps why it was refused. */
export const judgeTransaction = (
  services: Services,
  userId: string,
  transaction: UploadTransaction,
): { change: UploadChange; refusal: RefusedChange }[] => {
  const queue = uploadQueues(services.store)(userId, transaction.client_db_id ?? '');
  return refusalsOf(services, userId, transaction).map(({ change, code, message }) => {
    const { client_change_id, table_name, id: row_id } = change;
    const refusal: RefusedChange = { client_change_id, table_name, row_id, code, message };
    queue.refuse(change, refusal);
    return { change, refusal };
  });
};
