import type { UploadChange, UploadTransaction } from '@quorvelane/domain/upload';
import type { Services } from '../../services.ts';
import { uploadQueues } from './uploadQueues.ts';

/**
 * Money that was promised for a treatment is refused if that was deleted meanwhile. Where its device goes on to say that
 * it was paid, it changed hands all the same: these are the refused changes, to be judged once more together with that.
 */
export const paidPromises = (
  { store, rows }: Pick<Services, 'store' | 'rows'>,
  userId: string,
  { client_db_id: clientDbId = '', changes }: UploadTransaction,
): UploadChange[] => {
  const paid = changes.filter(
    ({ operation, table_name: table, id, value }) =>
      operation === 'update' && table === 'transactions' && value?.paid_at && !rows.read(table, id),
  );
  if (paid.length === 0) return [];
  // For all of them in one go: a payment may be for thousands of treatments.
  const refused = uploadQueues(store)(userId, clientDbId).refusedMoney(paid.map(({ id }) => id));
  const isPromise = ({ operation, table_name: table, value }: UploadChange) =>
    operation === 'insert' && table === 'transactions' && !value?.paid_at;
  const promised = new Set<unknown>(refused.filter(isPromise).map(({ id }) => id));
  return refused.filter(({ id, value }) => promised.has(id) || promised.has(value?.transaction_id));
};
