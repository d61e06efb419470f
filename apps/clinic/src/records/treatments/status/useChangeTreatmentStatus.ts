import { useCallback } from 'react';
import { tellFailure } from '#/components/tellFailure';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { useTracking } from '#/library/tracking/useTracking';
import { submitTreatmentStatus } from './submitTreatmentStatus';
import {
  getTreatmentStatus,
  TREATMENT_STATUS_LABELS,
  type TreatmentDates,
  type TreatmentStatus,
} from './treatmentStatus';

const SCOPE = 'TreatmentStatus';
const FAILURE = 'تعذّر تغيير حالة المعالجة';

type Treatment = TreatmentDates & { id: string };

/** Returns a function that changes a treatment's status. A toast offers to undo that, or says why it failed. */
export const useChangeTreatmentStatus = () => {
  const { db } = useSystem();
  const { trackEvent } = useTracking();
  return useCallback(
    async (treatment: Treatment, status: TreatmentStatus) => {
      // Choosing "done" again would move the end of the treatment to today.
      if (status === getTreatmentStatus(treatment)) return;
      const { id } = treatment;
      const change = submitTreatmentStatus(db, id, status);
      if (!(await tellFailure(SCOPE, change, FAILURE))) return;
      const { event, takeBack } = await change;
      if (event) trackEvent(event, { treatmentId: id });
      // The new status has cost the treatment its dates, and a wrong press is easily made.
      showToast({
        id: 'treatment-status',
        text: `المعالجة الآن ${TREATMENT_STATUS_LABELS[status]}`,
        action: { label: 'تراجع', onPress: () => void tellFailure(SCOPE, takeBack(), FAILURE) },
      });
    },
    [db, trackEvent],
  );
};
