/*
 * Describes review sets for the console by joining the stored plan, the job of the same id and the
 * present state of clinics and accounts. Listing and finding both start from the job and share one
 * function, which gives an empty list for a job without a set: the listing drops it, and finding
 * gives undefined.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { AppReviewSet } from '@quorvelane/superadmin-db/appReview';
import { isFinalStatus } from '@quorvelane/superadmin-db/consoleJobs';
import { type Job, jobsOf } from '../jobs/jobs.ts';
import { readPeople } from '../operators/findPeople.ts';
import type { Services } from '../services.ts';
import { reviewSetsOf, type StoredSlot } from './reviewSets.ts';

const STALE_AFTER_MS = 5 * MINUTE_MS;

/** Whether the job is stuck. One that waits its turn is if the one that is being done doesn't move. */
const isStale = ({ store }: Services, job: Job): boolean => {
  if (isFinalStatus(job.status)) return false;
  // Example: a job queued an hour ago isn't stale if the one at the front was updated two minutes
  // ago. If there is none at the front, the job is judged by its own time.
  const inWork = job.status === 'queued' ? (jobsOf(store).next() ?? job) : job;
  return Date.now() - Date.parse(inWork.updated_at) > STALE_AFTER_MS;
};

/** The slots with what became of them: reviewers may change and delete all that is theirs. */
const describeSlots = ({ accounts, rows, store }: Services, slots: readonly StoredSlot[]): AppReviewSet['slots'] => {
  // An aggregate gives a row even when no session matches, so an account that never signed in
  // yields null.
  const lastSignIn = store.sqlite
    .prepare<[string], string | null>('select max(created_at) from sessions where account_id = ?')
    .pluck();
  return slots.map(({ slot, organizations, personas }) => ({
    slot,
    organizations: organizations.map((planned) => {
      const clinic = rows.read('organizations', planned.id);
      // Name and city stay as planned, whatever the clinic is called now; only existence and the
      // deletion date are current.
      return { ...planned, exists: clinic !== undefined, deletionScheduledFor: clinic?.deletion_scheduled_for ?? null };
    }),
    personas: personas.map(({ userId, ...persona }) => {
      // The user id is taken out of what is passed on. The address is the account's present one,
      // or the planned one once the account is gone.
      const account = accounts.findAccount({ id: userId });
      return {
        ...persona,
        email: account?.email ?? persona.email,
        exists: account !== undefined,
        lastSignInAt: lastSignIn.get(userId) ?? null,
      };
    }),
  }));
};

const describe = (services: Services, job: Job): AppReviewSet[] => {
  const { store } = services;
  const set = reviewSetsOf(store).find(job.id);
  if (!set) return [];
  const [operator] = readPeople(store, [job.requested_by]);
  // Missing parts are dropped, so the name may be an empty string; that is why the fallback to the
  // address uses || and not ??.
  const name = [operator?.firstName, operator?.lastName].filter(Boolean).join(' ');
  const { status, error, progress, created_at: createdAt } = job;
  return [
    {
      ...set,
      status,
      error,
      progress,
      createdAt,
      stale: isStale(services, job),
      requestedBy: name || operator?.email || null,
      slotCount: set.slots.length,
      slots: describeSlots(services, set.slots),
    },
  ];
};

/** All sets, the newest first. */
export const listSets = (services: Services): AppReviewSet[] =>
  jobsOf(services.store)
    .list('app_review')
    .flatMap((job) => describe(services, job));

export const findSet = (services: Services, id: string): AppReviewSet | undefined => {
  const job = jobsOf(services.store).find(id);
  return job && describe(services, job)[0];
};
