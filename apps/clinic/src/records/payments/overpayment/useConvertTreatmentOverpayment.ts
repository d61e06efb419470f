/*
 * Checks which of the given treatments can be converted to credit, asks the user, and then
 * converts and reports the result. A request reads each treatment's conversion plan and sorts it
 * by the member's rights; those that pass go to the question, and agreeing to it starts the write.
 * Treatments that lack a right are counted and mentioned, not dropped silently. The single and the
 * plural request share one guarded function, so they can't run side by side.
 */
import { useMemo } from 'react';
import { useAlert } from '#/components/alert/useConfirm';
import { useSystem } from '#/library/data/liveQueries';
import { createLogger } from '#/library/logging/createLogger';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan } from '#/library/permissions/useCan';
import { useTracking } from '#/library/tracking/useTracking';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useIsOwnDoctor } from '#/records/treatments/treatmentAbilities';
import { oneAtATime } from '#/utils/oneAtATime';
import { convertOverpaymentsToCredit, type LabelledTreatment, readOverpaymentConversion } from './convertOverpayments';
import { CREDIT_DEPOSIT_ABILITY, overpaymentConversionAbilities } from './overpaymentAbilities';
import { OVERPAID_TITLE, useConfirmOverpaymentToCredit } from './useConfirmOverpaymentToCredit';

const logger = createLogger('Overpayments');

export const OVERPAYMENT_CONVERSION_BLOCKED =
  'لا يمكنك تحويل الزيادة إلى رصيد، لأنك لا تملك صلاحية تعديل الدفعات المعنية أو حذفها. اطلب ذلك من مالك العيادة.';

type Request = { patientProfileId: string; onDone?: () => unknown };

/** Turns overpayments into the patient's credit, after the user has confirmed it. */
export const useConvertTreatmentOverpayment = () => {
  const { db } = useSystem();
  const createdByMemberId = usePermissionChecker()?.memberId ?? null;
  const organizationId = useNullableOrganization().organizationId ?? '';
  const { trackEvent } = useTracking();
  const checker = useAbilityChecker();
  const isOwn = useIsOwnDoctor();
  const alert = useAlert();
  const confirm = useConfirmOverpaymentToCredit();
  // Tells the screen whether to offer the conversion at all. The rights to change the payments
  // themselves depend on the plan and are checked in request.
  const canConvertOverpayment = useCan(CREDIT_DEPOSIT_ABILITY).ok;

  // Memoized as a whole, so that the guard made by oneAtATime lasts across renders; a new one is
  // made when a dependency changes.
  return useMemo(() => {
    // The alert says that everything stayed as it was, so this is meant for failures of the write
    // or of the steps before it.
    const fail = (error: unknown) => {
      logger.error('Failed to convert overpayments', error);
      alert('لم تُحوَّل الزيادة إلى رصيد', 'بقي كل شيء كما كان. يرجى إعادة المحاولة.');
    };
    const convert = async (treatments: readonly LabelledTreatment[], { patientProfileId, onDone }: Request) => {
      try {
        await convertOverpaymentsToCredit(db, { treatments, patientProfileId, organizationId, createdByMemberId });
      } catch (error) {
        // Returning here keeps a failed write from being tracked or reported as done. onDone runs
        // outside the try, so an error in it isn't shown as a failed conversion.
        return fail(error);
      }
      for (const { treatmentId } of treatments) {
        trackEvent('treatment:overpayment_converted_to_credit', { treatmentId });
      }
      await onDone?.();
    };

    // Example: of three treatments, one has no conversion, one is denied and one is allowed. The
    // first is ignored, the second makes excludedCount 1, and the third is asked about by name
    // with the note about the excluded one.
    const request = async ({ treatments, ...options }: Request & { treatments: readonly LabelledTreatment[] }) => {
      const included: LabelledTreatment[] = [];
      let excludedCount = 0;
      for (const treatment of treatments) {
        const conversion = await readOverpaymentConversion(db, treatment.treatmentId);
        if (!conversion) continue;
        // The rights depend on whether the treatment is the member's own and on what the plan does
        // to its payments: shrink them, remove them or deposit credit.
        const abilities = overpaymentConversionAbilities(isOwn(conversion.assignedMemberId), conversion.shape);
        if (abilities.every((ability) => checker?.can(ability))) included.push(treatment);
        else excludedCount++;
      }
      if (included.length > 0) {
        await confirm({
          treatmentLabel: included[0]?.treatmentLabel,
          treatmentCount: included.length,
          excludedCount,
          // Not awaited: the question's promise ends with the answer, while the conversion goes on
          // and handles its own write errors.
          onConfirm: () => void convert(included, options),
        });
      } else if (excludedCount > 0) {
        // Shown when every treatment with a conversion was denied. If no treatment has one,
        // nothing is shown at all.
        alert(OVERPAID_TITLE, OVERPAYMENT_CONVERSION_BLOCKED, [{ text: 'حسنًا', style: 'cancel' }]);
      }
    };

    // Errors from reading the plans or asking end in the same alert; at that point nothing has
    // been written.
    const requestConvertOverpayments = oneAtATime((options: Parameters<typeof request>[0]) =>
      request(options).catch(fail),
    );
    return {
      canConvertOverpayment,
      requestConvertOverpayments,
      requestConvertOverpayment: ({ treatmentId, treatmentLabel, ...options }: Request & LabelledTreatment) =>
        requestConvertOverpayments({ ...options, treatments: [{ treatmentId, treatmentLabel }] }),
    };
  }, [db, createdByMemberId, organizationId, trackEvent, checker, isOwn, alert, confirm, canConvertOverpayment]);
};
