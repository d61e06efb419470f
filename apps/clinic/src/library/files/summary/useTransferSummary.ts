/*
 * Keeps a transfer summary in React state by reading it once and again whenever the engine reports
 * a change. Reads never overlap within one effect, and reports that arrive during a read are
 * merged into a single further one.
 */
import { useEffect, useState } from 'react';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { readTransferSummary } from './readTransferSummary';
import { EMPTY_TRANSFER_SUMMARY, isSameSummary, type TransferSummary } from './TransferSummary';

const logger = createLogger('Documents');

/** A summary of all transfers, live while `enabled`. */
export const useTransferSummary = (enabled = true): TransferSummary => {
  const system = useSystem();
  const [summary, setSummary] = useState(EMPTY_TRANSFER_SUMMARY);
  useEffect(() => {
    if (!enabled) return;
    // Set by the cleanup, and checked after each wait, so that an ended effect neither subscribes
    // nor sets state.
    let isOver = false;
    let isRunning = false;
    let hasChanged = false;
    let unwatch = () => {};
    const follow = async () => {
      const engine = await system.ensureDocuments();
      // One after the other: running transfers report more often than a slow device can read them.
      const refresh = async () => {
        // Set before the check below, so a running loop notices it. Three reports during one read
        // lead to one more read, not three.
        hasChanged = true;
        if (isRunning) return;
        isRunning = true;
        while (hasChanged && !isOver) {
          hasChanged = false;
          try {
            const next = await readTransferSummary(system.db, engine);
            // Returning the former object lets React skip the render when nothing visible has
            // changed.
            if (!isOver) setSummary((former) => (isSameSummary(former, next) ? former : next));
          } catch (error) {
            logger.warn('The transfers could not be summed up', error);
          }
        }
        isRunning = false;
      };
      // The cleanup may have run while the engine was starting. It called the empty `unwatch`, so
      // a subscription made now would never end.
      if (isOver) return;
      // Subscribes before the first read, so that a change during that read isn't missed.
      unwatch = engine.watch(() => void refresh());
      await refresh();
    };
    follow().catch((error) => logger.warn('The transfers could not be watched', error));
    return () => {
      isOver = true;
      unwatch();
      setSummary(EMPTY_TRANSFER_SUMMARY);
    };
  }, [enabled, system]);
  return summary;
};
