import { setTimeout } from 'node:timers/promises';
import { reportFailure } from '../http/reportFailure.ts';
import type { Services } from '../services.ts';
import { type Job, type JobKind, jobsOf } from './jobs.ts';

export type JobInWork = Job & {
  /** Aborted when the server ends, or when an operator wants the result deleted already. */
  signal: AbortSignal;
  report(stage: string, done: number, total: number): void;
};

/** What a kind of job does. Both parts may be called again after a restart, and go on from what they find. */
export type JobWork = {
  make(services: Services, job: JobInWork): Promise<void>;
  /** Removes all that `make` has made, however far it came. */
  clean(services: Services, job: JobInWork): Promise<void>;
};

const LOOK_EVERY_MS = 250;
/** A job's progress is stored no more often than this: nobody reads it more often. */
const REPORT_EVERY_MS = 500;

const NOT_MADE = 'حدث خطأ غير متوقّع، وأُزيل ما أُنشئ.';
const NOT_CLEANED = 'توقّف الحذف قبل أن يكتمل.';

/** Does the work that operators ask for, one job after the other; returns what ends it. */
export const keepJobs = (services: Services, works: Record<JobKind, JobWork>): (() => Promise<void>) => {
  const jobs = jobsOf(services.store);
  const ending = new AbortController();
  const rest = () => setTimeout(LOOK_EVERY_MS, undefined, { signal: ending.signal, ref: false }).catch(() => undefined);

  /** A full disk takes not even the news that a job has failed: it is noted as soon as there is room. */
  const noteFailure = async (id: string, error: string): Promise<void> => {
    while (!ending.signal.aborted) {
      try {
        return jobs.setStatus(id, 'failed', error);
      } catch {
        await rest();
      }
    }
  };

  const doJob = async (job: Job): Promise<void> => {
    const work = works[job.kind];
    const isCleaning = job.status === 'cleaning_up';
    const unwanted = new AbortController();
    const looking = setInterval(() => {
      if (!isCleaning && jobs.find(job.id)?.status === 'cleaning_up') unwanted.abort();
    }, LOOK_EVERY_MS);
    let reportedAt = 0;
    let reportedStage = '';
    const inWork: JobInWork = {
      ...job,
      signal: AbortSignal.any([ending.signal, unwanted.signal]),
      report: (stage, done, total) => {
        if (stage === reportedStage && Date.now() - reportedAt < REPORT_EVERY_MS) return;
        reportedAt = Date.now();
        reportedStage = stage;
        jobs.setProgress(job.id, { stage, done, total });
      },
    };
    try {
      if (isCleaning) {
        await work.clean(services, inWork);
        jobs.setStatus(job.id, 'cleaned');
        return;
      }
      if (job.status === 'queued') jobs.setStatus(job.id, 'running');
      await work.make(services, inWork);
      // The deletion of its result may have been asked for at the last moment.
      if (!unwanted.signal.aborted && jobs.find(job.id)?.status === 'running') jobs.setStatus(job.id, 'succeeded');
    } catch (error) {
      if (ending.signal.aborted || unwanted.signal.aborted) return;
      reportFailure(`The job ${job.kind}`, error);
      if (isCleaning) return await noteFailure(job.id, NOT_CLEANED);
      try {
        await work.clean(services, { ...inWork, signal: ending.signal });
        await noteFailure(job.id, NOT_MADE);
      } catch (cleaningError) {
        if (ending.signal.aborted) return;
        reportFailure(`Removing what the job ${job.kind} left`, cleaningError);
        await noteFailure(job.id, NOT_CLEANED);
      }
    } finally {
      clearInterval(looking);
    }
  };

  const doJobs = async () => {
    while (!ending.signal.aborted) {
      const job = jobs.next();
      if (job) await doJob(job);
      else await rest();
    }
  };
  const working = doJobs();
  return () => {
    ending.abort();
    return working;
  };
};
