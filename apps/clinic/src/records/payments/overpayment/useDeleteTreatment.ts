/*
 * Connects the delete question with the two ways of deleting. The hook returns one function that
 * asks first, and the chosen button passes its write to run, which handles failure, tracking and
 * the callback in the same way for both. The write starts after the question's promise has
 * resolved, so the guard around the question doesn't wait for it.
 */
import { useMemo } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useTracking } from '#/library/tracking/useTracking';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { oneAtATime } from '#/utils/oneAtATime';
import type { LabelledTreatment } from './convertOverpayments';
import { deleteTreatmentAndCreditPayments, deleteTreatmentWithPayments } from './deleteTreatment';
import { useConfirmTreatmentDelete } from './useConfirmTreatmentDelete';

const logger = createLogger('DeleteTreatment');

type Treatment = LabelledTreatment & { patientProfileId: string; isOwnTreatment: boolean };

/** Deletes a treatment. The user chooses whether its payments are deleted too, or become credit. */
export const useDeleteTreatment = (onDeleted?: () => void) => {
  const { db } = useSystem();
  const createdByMemberId = usePermissionChecker()?.memberId ?? null;
  const organizationId = useNullableOrganization().organizationId ?? '';
  const { trackEvent } = useTracking();
  const alert = useAlert();
  const confirm = useConfirmTreatmentDelete();
  // The memo keeps the same guarded function across renders. A caller that passes a new onDeleted
  // each time gets a new function and a new guard each time.
  return useMemo(() => {
    const fail = (error: unknown) => {
      logger.error('Failed to delete a treatment', error);
      alert('لم تُحذف المعالجة', 'بقي كل شيء كما كان. يرجى إعادة المحاولة.');
    };
    // isOwnTreatment is split off because it matters to the question alone; the rest of the
    // treatment goes on to the write.
    return oneAtATime(({ isOwnTreatment, ...treatment }: Treatment) => {
      const { treatmentId } = treatment;
      // Tracking and onDeleted come after the try, so they are reached only when the write
      // succeeded, and an error in them isn't reported as a failed deletion.
      const run = async (write: () => Promise<unknown>) => {
        try {
          await write();
        } catch (error) {
          return fail(error);
        }
        trackEvent('treatment:deleted', { treatmentId });
        onDeleted?.();
      };
      // Credit needs more than the id: the patient who receives it, the organization and the
      // member who creates it.
      const credit = { ...treatment, organizationId, createdByMemberId };
      return confirm({
        treatmentId,
        treatmentLabel: treatment.treatmentLabel,
        isOwnTreatment,
        onDelete: () => void run(() => deleteTreatmentWithPayments(db, { treatmentId })),
        onConvertPaymentsToCredit: () => void run(() => deleteTreatmentAndCreditPayments(db, credit)),
      }).catch(fail);
    });
  }, [db, createdByMemberId, organizationId, trackEvent, alert, confirm, onDeleted]);
};
