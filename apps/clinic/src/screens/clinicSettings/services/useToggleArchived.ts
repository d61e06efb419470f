/*
 * Flips the archived state of a service in the database, tracks the change, and tells the user if
 * it failed. The id of the service being saved is kept in state meanwhile, so the caller can mark
 * it as busy.
 */
import { useCallback, useState } from 'react';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import { useOrganization } from '#/library/user/organizationContext';
import { setServiceArchived } from '#/records/services/setServiceArchived';

const logger = createLogger('Services');

/** Archives or restores a service. `togglingId` is the one that is being saved. */
export const useToggleArchived = () => {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const { trackEvent } = useTracking();
  const [togglingId, setTogglingId] = useState<string | null>(null);
  const handleToggleArchived = useCallback(
    async (serviceId: string, wasArchived: boolean) => {
      setTogglingId(serviceId);
      try {
        // `wasArchived` is the state before the press, so true here means restoring: `isArchived`
        // becomes false.
        await setServiceArchived(db, { organizationId, serviceId, isArchived: !wasArchived });
        // Reached only if the save didn't throw, so failures are not tracked.
        trackEvent(wasArchived ? 'service:unarchived' : 'service:archived', { serviceId });
      } catch (error) {
        logger.error('Failed to archive or restore a service', error);
        const failure = wasArchived ? 'تعذّر إلغاء أرشفة الخدمة' : 'تعذّرت أرشفة الخدمة';
        showToast({ id: 'service-not-archived', text: explainFailure(error, failure), tone: 'error' });
      } finally {
        // Runs after success and failure alike; otherwise a failed service would stay marked as
        // busy.
        setTogglingId(null);
      }
    },
    [db, organizationId, trackEvent],
  );
  return { togglingId, handleToggleArchived };
};
