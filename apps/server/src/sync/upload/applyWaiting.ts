import type { Services } from '../../services.ts';
import { judgeTransaction } from './judgeTransaction.ts';
import { uploadQueues } from './uploadQueues.ts';
import { waitingUploadsOf } from './waitingUploads.ts';

/**
 * Judges what has waited for clinics that are open by now, as if it came only now: who may no longer do it is refused.
 * To be called in the transaction that opens a clinic: nothing newer comes first, and its devices get all at once.
 */
export const applyWaiting = (services: Services): void => {
  const { rows, store } = services;
  const waiting = waitingUploadsOf(store);
  for (const { number, userId, clinics, read } of waiting.list()) {
    if (clinics.some((id) => rows.read('organizations', id)?.banned_at)) continue;
    try {
      store.transaction(() => {
        const transaction = read();
        const queue = uploadQueues(store)(userId, transaction.client_db_id ?? '');
        for (const { change } of judgeTransaction(services, userId, transaction)) queue.refuseLate(change);
        waiting.remove(number);
      });
    } catch (error) {
      // A fault of the server. The clinic opens all the same, and the next start tries again.
      console.error('What waited for a banned clinic could not be applied:', error);
    }
  }
};
