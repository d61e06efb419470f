import { DAY_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { CLONE_LIFETIME_DAYS } from '@quorvelane/superadmin-db/clones';
import { type Job, jobsOf } from '../jobs/jobs.ts';
import type { Services } from '../services.ts';
import { mayHaveCopies } from './mayHaveCopies.ts';

const LIFE_MS = CLONE_LIFETIME_DAYS * DAY_MS;
const LOOK_EVERY_MS = 10 * MINUTE_MS;

/**
 * When a copy is deleted automatically. The copied clinic has no `deletion_scheduled_for`: that would make it
 * read-only, and people couldn't show anything in it.
 */
export const expiryOf = ({ created_at }: Pick<Job, 'created_at'>): string =>
  new Date(Date.parse(created_at) + LIFE_MS).toISOString();

/** Deletes copies that have expired, or that their operator may no longer have. Returns a function that ends this. */
export const keepCopies = ({ store }: Pick<Services, 'store'>): (() => void) => {
  const look = () => {
    const jobs = jobsOf(store);
    const now = new Date().toISOString();
    for (const job of jobs.list('clone')) {
      // After a failed deletion, it is tried again: most of the copy may still be there.
      if (job.status !== 'succeeded' && job.status !== 'failed') continue;
      if (expiryOf(job) <= now || !mayHaveCopies(store, job.requested_by)) jobs.setStatus(job.id, 'cleaning_up');
    }
  };
  look();
  const looking = setInterval(look, LOOK_EVERY_MS).unref();
  return () => clearInterval(looking);
};
