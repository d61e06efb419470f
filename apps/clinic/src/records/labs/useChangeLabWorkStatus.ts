/*
 * Gives components a callback that stores a new status through the system's database, then tracks
 * the change. A failed write is logged and shown, but not rethrown, so awaiting the callback
 * doesn't tell whether it worked.
 */
import { useCallback } from 'react';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import type { LabWorkStatus } from './labWorkStatus';
import { submitLabWorkItemStatus } from './submitLabWorkItemStatus';

const logger = createLogger('LabWorkStatus');

/** Changes the status of lab work; a toast tells if that fails. */
export const useChangeLabWorkStatus = () => {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  return useCallback(
    async (labWorkItemId: string, status: LabWorkStatus) => {
      try {
        await submitLabWorkItemStatus(db, { labWorkItemId, status });
        // Runs only once the write has succeeded, so failed changes are not counted.
        trackEvent('lab_work:status_changed', { labWorkItemId, status });
      } catch (error) {
        logger.error('Failed to change lab work status', error);
        showToast({
          id: 'lab-work-status-not-changed',
          text: 'تعذّر تغيير حالة العمل المخبري. يرجى إعادة المحاولة.',
          tone: 'error',
        });
      }
    },
    [db, trackEvent],
  );
};
