import type { RefusedChange, UploadChange, UploadTransaction } from '@quorvelane/domain/upload';
import { makeReader } from '../../rights/makeReader.ts';
import type { Services } from '../../services.ts';
import { applyTransaction } from './applyTransaction.ts';
import { describeRefusal } from './describeRefusal.ts';
import { paidPromises } from './paidPromises.ts';
import { Refusal } from './Refusal.ts';
import { uploadQueues } from './uploadQueues.ts';

/** Why changes are refused, as their sender is told. */
export type Verdict = Pick<RefusedChange, 'code' | 'message'>;
type Refused = { change: UploadChange; refusal: RefusedChange };

/** Records that these changes were refused. */
export const refuse = (
  { store }: Pick<Services, 'store'>,
  userId: string,
  { client_db_id: clientDbId = '', changes }: Pick<UploadTransaction, 'client_db_id' | 'changes'>,
  { code, message }: Verdict,
): Refused[] => {
  const queue = uploadQueues(store)(userId, clientDbId);
  return changes.map((change) => {
    const { client_change_id, table_name, id: row_id } = change;
    const refusal: RefusedChange = { client_change_id, table_name, row_id, code, message };
    queue.refuse(change, refusal);
    return { change, refusal };
  });
};

/**
 * Applies a transaction, or records why it was refused: then all of its changes are, for the reason of the one that did
 * not pass. `batchId` is that of `applyTransaction`.
 */
export const judgeTransaction = (
  services: Services,
  userId: string,
  transaction: UploadTransaction,
  batchId?: string,
): Refused[] => {
  const reader = makeReader(services, userId);
  const refuseFor = (refusal: Refusal, changes: UploadChange[]) =>
    refuse(
      services,
      userId,
      { ...transaction, changes },
      { code: refusal.code, message: describeRefusal(services.rows, reader, refusal, changes) },
    );
  try {
    const changes = [...paidPromises(services, userId, transaction), ...transaction.changes];
    const apply = () => applyTransaction(services, userId, { ...transaction, changes }, { reader, batchId });
    return services.store.transaction(apply).flatMap((refusal) => refuseFor(refusal, [refusal.change]));
  } catch (error) {
    if (error instanceof Refusal) return refuseFor(error, transaction.changes);
    throw error;
  }
};
