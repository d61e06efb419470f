import { DAY_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { CLONE_LIFETIME_DAYS } from '@quorvelane/superadmin-db/clones';
import { type Job, jobsOf } from '../jobs/jobs.ts';
import type { Services } from '../services.ts';
import { mayHaveCopies } from './mayHaveCopies.ts';

const LIFE_MS = CLONE_LIFETIME_DAYS * DAY_MS;
const LOOK_EVERY_MS = 10 * MINUTE_MS;

/**
 * When a copy goes by itself. The clinic doesn't say so: `deletion_scheduled_for` would lock it, and nobody could show
 * anything in it.
 */
export const expiryOf = ({ created_at }: Pick<Job, 'created_at'>): string =>
  new Date(Date.parse(created_at) + LIFE_MS).toISOString();

/** Has copies deleted when their time is over, or their operator is dismissed; returns what ends it. */
export const keepCopies = ({ store }: Pick<Services, 'store'>): (() => void) => {
  const look = () => {
    const jobs = jobsOf(store);
    const now = new Date().toISOString();
    for (const job of jobs.list('clone')) {
      // What could not be deleted is tried again: it may be a whole copy.
      if (job.status !== 'succeeded' && job.status !== 'failed') continue;
      if (expiryOf(job) <= now || !mayHaveCopies(store, job.requested_by)) jobs.setStatus(job.id, 'cleaning_up');
    }
  };
  look();
  const looking = setInterval(look, LOOK_EVERY_MS).unref();
  return () => clearInterval(looking);
};
