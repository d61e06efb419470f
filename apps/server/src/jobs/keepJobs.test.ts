/*
 * Runs `keepJobs` against a real store in a temporary folder, with stub work in place of cloning.
 * Jobs are added to the store, `begin` starts the loop that picks them up, and the tests poll the
 * stored status, since nothing else tells when a job is over. `end` holds what stops the current
 * loop, so a test can stop it and begin again on the same store, as a restart would.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { makeServices, type Services } from '../services.ts';
import { jobsOf } from './jobs.ts';
import { type JobWork, keepJobs } from './keepJobs.ts';

// Without a server, which would do the jobs itself.
let folder: string;
let services: Services;
let end: (() => Promise<void>) | undefined;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'quorvelane-jobs-'));
  services = makeServices(folder, () => 'http://localhost');
  services.store.sqlite.pragma('synchronous = OFF');
});
afterEach(async () => {
  // The loop must have ended before the store closes, because it keeps reading jobs from it.
  await end?.();
  services.store.close();
  rmSync(folder, { recursive: true });
  vi.restoreAllMocks();
});

/**
 * Work that a test leaves out does nothing, so a job succeeds by default.
 */
const begin = (work: Partial<JobWork>) => {
  const clone = { make: async () => undefined, clean: async () => undefined, ...work };
  end = keepJobs(services, { clone, app_review: clone });
};
const add = () => jobsOf(services.store).add({ kind: 'clone', requested_by: 'nadir', input: { of: 'clinic' } });
const read = (id: string) => jobsOf(services.store).find(id);
const statusOf = (id: string) => vi.waitFor(() => expect(read(id)?.status).toMatch(/succeeded|failed|cleaned/));

it('does one job after the other, and tells how far it is', async () => {
  const order: unknown[] = [];
  const jobs = [add(), add()];
  begin({
    make: async (_, { id, input, report }) => {
      // The id is noted before and after a pause: jobs that overlapped would give a, b, a, b
      // instead of a, a, b, b.
      order.push(id);
      // A stage's first report is stored at once; only repeats within the same stage are held
      // back.
      report('reading', 1, 3);
      expect(read(id)).toMatchObject({ status: 'running', progress: { stage: 'reading', done: 1, total: 3 } });
      expect(input).toEqual({ of: 'clinic' });
      await setTimeout(5);
      order.push(id);
    },
  });
  for (const id of jobs) await statusOf(id);
  // Jobs added in the same millisecond are ordered by their random ids, so the first one is read
  // from the outcome.
  const [first, second] = order.length === 4 ? [order[0], order[2]] : [];
  expect(order).toEqual([first, first, second, second]);
  expect(jobs.map((id) => read(id)?.status)).toEqual(['succeeded', 'succeeded']);
});

it('goes on after the server was ended, with the job that was begun', async () => {
  const id = add();
  const tries: string[] = [];
  const make: JobWork['make'] = async (_, { signal }) => {
    tries.push('begun');
    // Only the first try hangs, until `end` aborts its signal.
    if (tries.length === 1) await setTimeout(60_000, undefined, { signal });
  };
  begin({ make });
  await vi.waitFor(() => expect(tries).toHaveLength(1));
  await end?.();
  // An aborted job keeps its status, which is how the next loop knows to take it up again.
  expect(read(id)?.status).toBe('running');
  begin({ make });
  await statusOf(id);
  expect([tries.length, read(id)?.status]).toEqual([2, 'succeeded']);
});

it('removes what a failed job has made, and says so', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const id = add();
  const cleaned: string[] = [];
  const clean: JobWork['clean'] = async (_, job) => void cleaned.push(job.id);
  begin({ make: () => Promise.reject(new Error('no room')), clean });
  await statusOf(id);
  // This word occurs only in the message that is stored after cleaning has succeeded.
  expect(read(id)).toMatchObject({ status: 'failed', error: expect.stringContaining('وأُزيل') });
  expect(cleaned).toEqual([id]);
});

it('goes on with the next job once the disk has room for the news that one has failed', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const ids = [add(), add()];
  const jobs = jobsOf(services.store);
  // The real method is kept before the spy replaces it, so that writes can go through later.
  const { setStatus } = jobs;
  let isFull = true;
  const noted = vi.spyOn(jobs, 'setStatus').mockImplementation((...change) => {
    if (isFull) throw Object.assign(new Error('Full'), { code: 'SQLITE_FULL' });
    setStatus(...change);
  });
  begin({});
  // The first call fails to note `running`, the second to note `failed`; a third proves that
  // noting the failure is retried.
  await vi.waitFor(() => expect(noted.mock.calls.length).toBeGreaterThan(2));
  isFull = false;
  for (const id of ids) await statusOf(id);
  // Sorted, since either job may have come first.
  expect(ids.map((id) => read(id)?.status).sort()).toEqual(['failed', 'succeeded']);
});

it('stops a job whose result is not wanted any more', async () => {
  const id = add();
  begin({ make: (_, { signal }) => setTimeout(60_000, undefined, { signal }) });
  await vi.waitFor(() => expect(read(id)?.status).toBe('running'));
  // The running job notices this at its next look and aborts; the loop then picks the same job
  // again, this time to clean it.
  jobsOf(services.store).setStatus(id, 'cleaning_up');
  await vi.waitFor(() => expect(read(id)?.status).toBe('cleaned'));
});
