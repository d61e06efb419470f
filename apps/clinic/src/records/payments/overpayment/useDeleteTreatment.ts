import { useCallback } from 'react';
import { useAlert } from '../../../components/alert/useConfirm';
import { useSystem } from '../../../library/data/liveQueries';
import { createLogger } from '../../../library/logging/createLogger';
import { useTracking } from '../../../library/tracking/useTracking';
import { useNullableOrganization } from '../../../library/user/organizationContext';
import { getCurrentMemberId } from '../../../library/user/queries';
import { useUser } from '../../../library/user/userContext';
import type { LabelledTreatment } from './convertOverpayments';
import { deleteTreatmentAndCreditPayments, deleteTreatmentWithPayments } from './deleteTreatment';
import { useConfirmTreatmentDelete } from './useConfirmTreatmentDelete';

const logger = createLogger('DeleteTreatment');

type Treatment = LabelledTreatment & { patientProfileId: string; isOwnTreatment: boolean };

/** Deletes a treatment, with its payments or after they have become credit, as somebody chooses. */
export const useDeleteTreatment = (onDeleted?: () => void) => {
  const { db } = useSystem();
  const { userId } = useUser();
  const organizationId = useNullableOrganization().organizationId ?? '';
  const { trackEvent } = useTracking();
  const alert = useAlert();
  const confirm = useConfirmTreatmentDelete();
  return useCallback(
    async ({ isOwnTreatment, ...treatment }: Treatment) => {
      const { treatmentId } = treatment;
      const fail = (error: unknown) => {
        logger.error('Failed to delete a treatment', error);
        alert('لم تُحذف المعالجة', 'بقي كل شيء كما كان. أعد المحاولة.');
      };
      const run = async (write: () => Promise<unknown>) => {
        try {
          await write();
        } catch (error) {
          return fail(error);
        }
        trackEvent('treatment:deleted', { treatmentId });
        onDeleted?.();
      };
      const creditPayments = async () => {
        const createdByMemberId = await getCurrentMemberId(db, { userId, organizationId });
        await deleteTreatmentAndCreditPayments(db, { ...treatment, organizationId, createdByMemberId });
      };
      await confirm({
        treatmentId,
        isOwnTreatment,
        onDelete: () => void run(() => deleteTreatmentWithPayments(db, { treatmentId })),
        onConvertPaymentsToCredit: () => void run(creditPayments),
      }).catch(fail);
    },
    [db, userId, organizationId, trackEvent, alert, confirm, onDeleted],
  );
};
