import { HOUR_MS } from '@quorvelane/domain/durations';
import { reportFailure } from '../http/reportFailure.ts';
import type { Services } from '../services.ts';

const LOOK_EVERY_MS = HOUR_MS;

/** Deletes the objects of deleted files soon after each deletion, and looks for lost ones; returns what ends it. */
export const keepObjectsTidy = ({ store, objects }: Services): (() => void) => {
  const ending = new AbortController();
  let isTidying = false;
  let isWanted = false;

  const tidy = async () => {
    isWanted = true;
    if (isTidying) return;
    isTidying = true;
    while (isWanted && !ending.signal.aborted) {
      isWanted = false;
      try {
        await objects.tidy(ending.signal);
      } catch (error) {
        if (!ending.signal.aborted) reportFailure('Tidying the object storage', error);
      }
    }
    isTidying = false;
  };

  const removeListener = store.afterCommit(() => {
    if (objects.takeTidying()) void tidy();
  });
  void tidy();
  const looking = setInterval(tidy, LOOK_EVERY_MS).unref();
  return () => {
    ending.abort();
    clearInterval(looking);
    removeListener();
  };
};
