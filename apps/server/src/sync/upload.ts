import type { RefusedChange, UploadChange, UploadRequest, UploadTransaction } from '@quorvelane/domain/upload';
import { makeReader } from '../rights/makeReader.ts';
import type { Services } from '../services.ts';
import { applyTransaction } from './upload/applyTransaction.ts';
import { describeRefusal } from './upload/describeRefusal.ts';
import { Refusal } from './upload/Refusal.ts';
import { uploadQueues } from './upload/uploadQueues.ts';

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

const takeIn = (services: Services, userId: string, transaction: UploadTransaction): RefusedChange[] => {
  const { client_db_id: clientDbId, changes } = transaction;
  const queue = uploadQueues(services.store)(userId, clientDbId ?? '');
  // A device that does not name its database can't be told from another.
  const known = new Set(clientDbId === undefined ? [] : changes.filter(queue.has));
  const answered = [...known].flatMap((change) => queue.refusalOf(change) ?? []);
  const fresh = changes.filter((change) => !known.has(change));

  const refused = refusalsOf(services, userId, { ...transaction, changes: fresh }).map(({ change, code, message }) => {
    const { client_change_id, table_name, id: row_id } = change;
    const refusal: RefusedChange = { client_change_id, table_name, row_id, code, message };
    queue.refuse(change, refusal);
    return refusal;
  });
  for (const change of fresh) queue.add(change);
  return [...answered, ...refused];
};

/**
 * Applies the changes that a device uploads. A transaction is applied as a whole or refused as a whole. A refusal is
 * part of the answer, so the device's queue goes on. Only what is worth a retry is thrown.
 *
 * Two things are left out alone while the rest is applied: half of a pair that no longer fits (`appointmentPairs`), and
 * a treatment's price in another currency than has been paid meanwhile (`findPaidPrice`).
 */
export const uploadTransactions = (
  services: Services,
  userId: string,
  { transactions }: UploadRequest,
): RefusedChange[] =>
  transactions.flatMap((transaction) => services.store.transaction(() => takeIn(services, userId, transaction)));
