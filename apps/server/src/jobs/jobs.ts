import { randomUUID } from 'node:crypto';
import type { JobProgress, JobStatus } from '@quorvelane/superadmin-db/consoleJobs';
import { perStore } from '../store/perStore.ts';

export type JobKind = 'app_review' | 'clone';

export type Job = {
  id: string;
  kind: JobKind;
  status: JobStatus;
  progress: JobProgress | null;
  error: string | null;
  /** What was asked for, in a form that only the code for this kind knows. */
  input: unknown;
  requested_by: string;
  created_at: string;
  updated_at: string;
};

type JobRow = Omit<Job, 'progress' | 'input'> & { stage: string | null; done: number; total: number; input: string };

const readJob = ({ stage, done, total, input, ...job }: JobRow): Job => ({
  ...job,
  input: JSON.parse(input),
  progress: stage === null ? null : { stage, done, total },
});

/** Long work that operators have asked for, with all that is needed to go on with it after a restart. */
export const jobsOf = perStore(({ sqlite }) => {
  const select = sqlite.prepare<[string], JobRow>('select * from jobs where id = ?');
  const selectAll = sqlite.prepare<[JobKind], JobRow>('select * from jobs where kind = ? order by created_at desc, id');
  const selectNext = sqlite.prepare<[], JobRow>(
    "select * from jobs where status in ('running', 'cleaning_up', 'queued') order by status = 'queued', created_at, id limit 1",
  );
  const insert = sqlite.prepare(`
    insert into jobs (id, kind, status, input, requested_by, created_at, updated_at)
    values (@id, @kind, 'queued', @input, @requested_by, @now, @now)
  `);
  const updateStatus = sqlite.prepare(
    'update jobs set status = @status, error = @error, stage = null, done = 0, total = 0, updated_at = @now where id = @id',
  );
  const updateProgress = sqlite.prepare(
    'update jobs set stage = @stage, done = @done, total = @total, updated_at = @now where id = @id',
  );
  const now = () => new Date().toISOString();
  const read = (row: JobRow | undefined) => row && readJob(row);

  return {
    find: (id: string): Job | undefined => read(select.get(id)),
    /** The newest first. */
    list: (kind: JobKind): Job[] => selectAll.all(kind).map(readJob),
    /** The job to do now; one that was begun comes first. */
    next: (): Job | undefined => read(selectNext.get()),
    add: (job: Pick<Job, 'kind' | 'requested_by' | 'input'>, id: string = randomUUID()): string => {
      insert.run({ ...job, id, input: JSON.stringify(job.input), now: now() });
      return id;
    },
    /** `error` is for the operator: an Arabic sentence. */
    setStatus: (id: string, status: JobStatus, error: string | null = null): void =>
      void updateStatus.run({ id, status, error, now: now() }),
    setProgress: (id: string, progress: JobProgress): void => void updateProgress.run({ id, ...progress, now: now() }),
  };
});
