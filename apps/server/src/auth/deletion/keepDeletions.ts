import { reportFailure } from '../../http/reportFailure.ts';
import type { Services } from '../../services.ts';
import { accountDeletionsOf } from './accountDeletions.ts';
import { deleteAccount } from './deleteAccount.ts';
import { lockClinics } from './lockClinics.ts';

const LOOK_EVERY_MS = 10 * 60_000;

/** Deletes accounts when their day has come, and keeps their clinics locked until then; returns what ends it. */
export const keepDeletions = (services: Services): (() => void) => {
  const deletions = accountDeletionsOf(services.store);

  const deleteDue = () => {
    const now = new Date().toISOString();
    for (const { account_id, scheduled_for } of deletions.list()) {
      if (scheduled_for > now) return;
      try {
        deleteAccount(services, account_id);
      } catch (error) {
        reportFailure('Deleting an account', error);
      }
    }
  };

  const removeListener = services.store.afterCommit(() => lockClinics(services));
  deleteDue();
  const looking = setInterval(deleteDue, LOOK_EVERY_MS).unref();
  return () => {
    clearInterval(looking);
    removeListener();
  };
};
