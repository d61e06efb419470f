import type { RefusedChange, UploadRequest, UploadTransaction } from '@quorvelane/domain/upload';
import type { Services } from '../services.ts';
import { clinicsToWaitFor } from './upload/clinicsToWaitFor.ts';
import { judgeTransaction } from './upload/judgeTransaction.ts';
import { uploadQueues } from './upload/uploadQueues.ts';
import { waitingUploadsOf } from './upload/waitingUploads.ts';

const takeIn = (services: Services, userId: string, transaction: UploadTransaction): RefusedChange[] => {
  const { client_db_id: clientDbId, changes } = transaction;
  const queue = uploadQueues(services.store)(userId, clientDbId ?? '');
  // A device that does not name its database can't be told from another.
  const known = new Set(clientDbId === undefined ? [] : changes.filter(queue.has));
  const answered = [...known].flatMap((change) => queue.refusalOf(change) ?? []);
  const fresh = { ...transaction, changes: changes.filter((change) => !known.has(change)) };

  const clinics = clinicsToWaitFor(services, userId, fresh);
  if (clinics.length > 0) waitingUploadsOf(services.store).add(userId, fresh, clinics);
  const refused = clinics.length > 0 ? [] : judgeTransaction(services, userId, fresh);
  for (const change of fresh.changes) queue.add(change);
  return [...answered, ...refused.map(({ refusal }) => refusal)];
};

/**
 * Applies the changes that a device uploads. A transaction is applied as a whole or refused as a whole. A refusal is
 * part of the answer, so the device's queue goes on. Only what is worth a retry is thrown.
 *
 * Two things are left out alone while the rest is applied: half of a pair that no longer fits (`appointmentPairs`), and
 * a treatment's price in another currency than has been paid meanwhile (`findPaidPrice`).
 *
 * What is for a banned clinic is put aside whole (`waitingUploads`): the ban may be a mistake, and the clinic's work of a
 * morning would be lost with it. An error instead would also hold up the person's other clinics.
 */
export const uploadTransactions = (
  services: Services,
  userId: string,
  { transactions }: UploadRequest,
): RefusedChange[] =>
  transactions.flatMap((transaction) => services.store.transaction(() => takeIn(services, userId, transaction)));
