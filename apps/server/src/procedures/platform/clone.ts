/*
 * Lets operators find clinics to clone, start a clone job, follow it and have its copies deleted.
 * Nothing is copied or deleted here: `start` and `cleanup` write a job or its new status to the
 * store, together with an entry in the platform's history, and the work itself is done by the job.
 * `status` and `cleanup` both go through `requireJob`, which decides whose jobs a caller may
 * touch. The secret in the job's input ties it to its copies, as their ids can be derived from it
 * again.
 */
import { randomUUID } from 'node:crypto';
import { mapRole } from '@quorvelane/domain/teamPolicies';
import {
  CLONE_STAGES,
  type ClonableOrganization,
  type CloneJob,
  cleanupCloneSchema,
  clonableOrganizationsSchema,
  cloneJobSchema,
  startCloneSchema,
} from '@quorvelane/superadmin-db/clones';
import type { CloneInput } from '../../clone/cloneWork.ts';
import { copiedPeopleOf } from '../../clone/copiedPeople.ts';
import { describeClonable } from '../../clone/describeClonable.ts';
import { isClonable } from '../../clone/isClonable.ts';
import { expiryOf } from '../../clone/keepCopies.ts';
import { makeDisguise } from '../../clone/makeDisguise.ts';
import { type Job, jobsOf } from '../../jobs/jobs.ts';
import { findClinics, newestClinics } from '../../operators/findClinics.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import type { Services } from '../../services.ts';
import type { Store } from '../../store/store.ts';
import { ApiError } from '../ApiError.ts';
import { type Operator, operator, router } from '../base.ts';

const NO_ADDRESS = 'أضف بريدًا إلكترونيًا إلى حسابك أولًا: منه تُشتقّ عناوين الحسابات التجريبية.';
const NOT_CLONABLE = 'لا تُستنسخ العيادات المستنسخة ولا عيادات المراجعة.';

/** The job that made a copy, for the operator who started it and for those who see all clinics. */
const requireJob = (store: Store, { userId, clinics }: Operator, id: string): Job => {
  const job = jobsOf(store).find(id);
  // `clinics.ids` is null for operators who see all clinics; they may reach any clone job, others
  // just their own. A foreign job gets the same answer as a missing one, so its existence isn't
  // given away.
  if (job?.kind !== 'clone' || (clinics.ids && job.requested_by !== userId)) throw new ApiError('NOT_FOUND');
  return job;
};

const lists = new Intl.ListFormat('ar');
/**
 * Takes roles as comma-separated text, such as `owner,doctor`. A role that `mapRole` has no name
 * for is shown as it is.
 */
const nameRoles = (roles: string) => lists.format(roles.split(',').map((role) => mapRole(role) ?? role));

/** The accounts of a copy, each with its source clinic where there are several: the copies' own names are made up. */
const describeAccounts = ({ rows, store }: Services, { id, input }: Job): CloneJob['accounts'] => {
  const { organizationIds, secret } = input as CloneInput;
  // The same secret gives the same ids as during copying, so no table from source to copy is
  // needed.
  const disguise = makeDisguise(secret);
  const nameClinics = (userId: string) => {
    const memberships = rows.find('user_organization_associations', { user_id: userId });
    // Goes from the source clinics to their copies: a source counts if the person is a member of
    // the clinic whose id is the disguised id of that source.
    const copied = organizationIds.filter((sourceId) =>
      memberships.some(({ organization_id }) => organization_id === disguise.id(sourceId)),
    );
    // A source clinic that has been deleted since simply drops out of the names.
    return lists.format(copied.flatMap((sourceId) => rows.read('organizations', sourceId)?.name ?? []));
  };
  return copiedPeopleOf(store)
    .of(id)
    .flatMap(({ user_id, email, roles }) => {
      // With a single source clinic the name would tell nothing, so it stays undefined. People
      // without an email are left out below, as there is no address to sign in with.
      const clinic = organizationIds.length > 1 ? nameClinics(user_id) : undefined;
      return email ? [{ email, type: nameRoles(roles), clinic }] : [];
    })
    .sort((one, other) => (one.clinic ?? '').localeCompare(other.clinic ?? '', 'ar'));
};

export const cloneRouter = router({
  clonableOrganizations: operator('clone.clonableOrganizations')
    .input(clonableOrganizationsSchema)
    .query(({ ctx: { services, operator: caller }, input }): { data: ClonableOrganization[] } => {
      const { checker, clinics } = caller;
      // Operators limited to certain clinics may list and search these without a further right;
      // those who see all clinics need the right for it.
      const may = (action: 'list' | 'search_by_name') =>
        clinics.ids !== null || checker.can({ on: 'organizations', action });
      const search = input.search.trim();
      // An empty list and not an error: the same caller can still search, for instance by an
      // owner's email.
      if (!search && !may('list')) return { data: [] };
      const found = search
        ? findClinics(services.store, clinics, search, { byName: may('search_by_name'), by: 'owners' })
        : newestClinics(services.store, clinics);
      return { data: describeClonable(services, found, input.limit) };
    }),

  status: operator('clone.status')
    .input(cloneJobSchema)
    .query(({ ctx: { services, operator: caller }, input }): CloneJob => {
      const job = requireJob(services.store, caller, input.jobId);
      const { status, progress, error } = job;
      // Accounts and expiry are told only while the copies stand: not before the job has
      // succeeded, and no longer once cleanup has begun.
      const isReady = status === 'succeeded';
      // A stage that isn't in `CLONE_STAGES` becomes null. Progress is a fraction, so 30 of 120
      // gives 0.25; a total of 0 gives null instead of a division by zero.
      return {
        status,
        stage: CLONE_STAGES.find((stage) => stage === progress?.stage) ?? null,
        progress: progress && progress.total > 0 ? progress.done / progress.total : null,
        accounts: isReady ? describeAccounts(services, job) : [],
        expiresAt: isReady ? expiryOf(job) : null,
        error,
      };
    }),

  start: operator('clone.start')
    .input(startCloneSchema)
    .mutation(({ ctx: { services, operator: caller }, input }): { jobId: string } => {
      const { accounts, rows, store } = services;
      const { organizationIds, reason } = input;
      // All clinics are checked before anything is written, so one refusal leaves no job behind.
      // Unknown clinics and those out of sight give the same error.
      for (const id of organizationIds) {
        const clinic = rows.read('organizations', id);
        if (!clinic || !caller.clinics.has(id)) throw new ApiError('FORBIDDEN');
        if (!isClonable(clinic)) throw new ApiError('BAD_REQUEST', {}, NOT_CLONABLE);
      }
      if (!accounts.requireAccount(caller.userId).email) throw new ApiError('BAD_REQUEST', {}, NO_ADDRESS);
      // The job and its history are written together or not at all. Each clinic gets an entry of
      // its own, since the history is looked up by clinic.
      return store.transaction(() => {
        const cloneInput: CloneInput = { organizationIds, secret: randomUUID() };
        const jobId = jobsOf(store).add({ kind: 'clone', requested_by: caller.userId, input: cloneInput });
        for (const target of organizationIds) {
          const event = { actor_id: caller.userId, action: 'clone.start', target, reason, details: { jobId } };
          platformHistoryOf(store).note(event);
        }
        return { jobId };
      });
    }),

  cleanup: operator('clone.cleanup')
    .input(cleanupCloneSchema)
    .mutation(({ ctx: { services, operator: caller }, input }): void => {
      const { store } = services;
      const { id, status } = requireJob(store, caller, input.jobId);
      // Asking twice does no harm and adds no second entry to the history.
      if (status === 'cleaned' || status === 'cleaning_up') return;
      store.transaction(() => {
        jobsOf(store).setStatus(id, 'cleaning_up');
        const event = {
          actor_id: caller.userId,
          action: 'clone.cleanup',
          target: id,
          reason: input.reason,
          details: {},
        };
        platformHistoryOf(store).note(event);
      });
    }),
});
