import { useCallback } from 'react';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useTracking } from '#/library/tracking/useTracking';
import {
  applyTreatmentStatusChange,
  getTreatmentStatus,
  type TreatmentDates,
  type TreatmentStatus,
} from './treatmentStatus';

const logger = createLogger('TreatmentStatus');

type Treatment = Parameters<typeof applyTreatmentStatusChange>[1] & TreatmentDates;

/** Returns a function that changes a treatment's status. It shows an error if that fails. */
export const useChangeTreatmentStatus = () => {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  return useCallback(
    async (treatment: Treatment, status: TreatmentStatus) => {
      // Choosing "done" again would move the end of the treatment to today.
      if (status === getTreatmentStatus(treatment)) return;
      try {
        const event = await applyTreatmentStatusChange(db, treatment, status);
        if (event) trackEvent(event, { treatmentId: treatment.id });
      } catch (error) {
        logger.error('The status of a treatment was not changed', error);
        showToast({
          id: 'treatment-status-not-changed',
          text: 'تعذّر تغيير حالة المعالجة. يرجى إعادة المحاولة.',
          tone: 'error',
        });
      }
    },
    [db, trackEvent],
  );
};
