import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { UserFacingError } from '#/utils/UserFacingError';

/**
 * Refuses to book a patient's money on another patient's treatment. Treatments that are not on this device pass: their
 * patient is unknown here.
 */
export const assertTreatmentsOfPatient = async (
  tx: Kysely<ClinicDatabase>,
  patientId: string,
  treatmentIds: readonly string[],
) => {
  const foreign = await tx
    .selectFrom('treatments')
    .select('id')
    .where('id', 'in', treatmentIds)
    .where('patient_profile_id', '!=', patientId)
    .limit(1)
    .executeTakeFirst();
  if (foreign)
    throw new UserFacingError(
      'إحدى المعالجات المختارة تخصّ مريضًا آخر، لذا لم يُسجَّل شيء. يرجى إغلاق النافذة ثم المحاولة مجددًا.',
    );
};
