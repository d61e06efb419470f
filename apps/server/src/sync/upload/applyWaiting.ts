import { setImmediate } from 'node:timers/promises';
import { makeMutex } from '@quorvelane/domain/makeMutex';
import { reportFailure } from '../../http/reportFailure.ts';
import type { Services } from '../../services.ts';
import { perStore } from '../../store/perStore.ts';
import { judgeTransaction } from './judgeTransaction.ts';
import { uploadQueues } from './uploadQueues.ts';
import { waitingUploadsOf } from './waitingUploads.ts';

/** The longest that everybody else waits at once: a large clinic may have sent the work of a whole day. */
const STEP_MS = 50;

const mutexOf = perStore(() => makeMutex());

/** Resolves once all uploads are judged that no longer have to wait. */
export const whenWaitingIsApplied = ({ store }: Pick<Services, 'store'>): Promise<void> =>
  mutexOf(store)(async () => {});

/** Judges an upload as if it arrived only now: somebody who may no longer do this is refused. */
const applyOne = (services: Services, number: number) => {
  const { store } = services;
  const waiting = waitingUploadsOf(store);
  const { userId, transaction } = waiting.read(number);
  const queue = uploadQueues(store)(userId, transaction.client_db_id ?? '');
  for (const { change, refusal } of judgeTransaction(services, userId, transaction)) {
    queue.refuseLate(change, refusal);
  }
  waiting.remove(number);
};

/**
 * Returns the number of the last upload that was tried, or undefined when none is left. When one fails, the later ones
 * of its device wait: what builds on it would be refused.
 */
const applySome = (services: Services, after: number, failedDevices: Set<string>): number | undefined => {
  const { store } = services;
  const end = performance.now() + STEP_MS;
  let last = after;
  while (performance.now() < end) {
    const next = waitingUploadsOf(store).nextDue(last);
    if (next === undefined) return undefined;
    last = next.number;
    if (failedDevices.has(next.device)) continue;
    try {
      store.transaction(() => applyOne(services, next.number));
    } catch (error) {
      // The upload is tried again when the next clinic opens, and at the next start.
      failedDevices.add(next.device);
      reportFailure('Applying what waited for a banned clinic', error);
    }
  }
  return last;
};

/** Judges what devices sent for banned clinics, in its order, as soon as those are open again; returns what ends it. */
export const keepWaitingApplied = (services: Services): (() => void) => {
  const { store } = services;
  const ending = new AbortController();
  const inTurn = mutexOf(store);

  const applyAll = async () => {
    const failedDevices = new Set<string>();
    const step = (after: number) => store.transaction(() => applySome(services, after, failedDevices));
    for (let last: number | undefined = 0; last !== undefined && !ending.signal.aborted; await setImmediate()) {
      last = step(last);
    }
  };
  const begin = () =>
    void inTurn(applyAll).catch((error) => reportFailure('Applying what waited for banned clinics', error));

  begin();
  const removeListener = store.afterCommit(() => {
    if (waitingUploadsOf(store).takeOpening()) begin();
  });
  return () => {
    ending.abort();
    removeListener();
  };
};
