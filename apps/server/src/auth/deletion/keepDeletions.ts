import { MINUTE_MS } from '@quorvelane/domain/durations';
import { reportFailure } from '../../http/reportFailure.ts';
import { isBanned } from '../../operators/isBanned.ts';
import type { Services } from '../../services.ts';
import { accountDeletionsOf } from './accountDeletions.ts';
import { deleteAccount } from './deleteAccount.ts';
import { lockClinics } from './lockClinics.ts';

const LOOK_EVERY_MS = 10 * MINUTE_MS;

/** Deletes accounts when their day has come, and keeps their clinics locked until then; returns what ends it. */
export const keepDeletions = (services: Services): (() => void) => {
  const deletions = accountDeletionsOf(services.store);

  const ending = new AbortController();
  let isDeleting = false;

  const deleteDue = async () => {
    if (isDeleting) return;
    isDeleting = true;
    for (const { account_id } of deletions.list()) {
      // Read anew: while others were deleted, a ban may have ended, which puts the deletion off.
      const day = deletions.find(account_id)?.scheduled_for;
      if (!day || day > new Date().toISOString()) continue;
      // Nobody can cancel it while they are banned, perhaps by mistake; nor does it end a ban.
      if (isBanned(services.rows, account_id)) continue;
      try {
        await deleteAccount(services, account_id, ending.signal);
      } catch (error) {
        if (ending.signal.aborted) return;
        reportFailure('Deleting an account', error);
      }
    }
    isDeleting = false;
  };

  const removeListener = services.store.afterCommit(() => lockClinics(services));
  void deleteDue();
  const looking = setInterval(deleteDue, LOOK_EVERY_MS).unref();
  return () => {
    ending.abort();
    clearInterval(looking);
    removeListener();
  };
};
