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
): UploadChange[] =>
  changes.flatMap(({ operation, table_name: table, id, value }) => {
    const isPaid = operation === 'update' && table === 'transactions' && value?.paid_at;
    if (!isPaid || rows.read(table, id)) return [];
    const refused = uploadQueues(store)(userId, clientDbId).refusedMoney(id);
    return refused.some((change) => change.id === id && change.operation === 'insert' && !change.value?.paid_at)
      ? refused
      : [];
  });
