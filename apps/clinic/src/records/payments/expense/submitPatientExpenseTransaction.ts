/*
 * Puts checks on patient and treatment in front of `submitExpenseTransaction`, which does the
 * writing. The treatment must exist and belong to the given patient, and each refusal has its own
 * message for the user.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { UserFacingError } from '#/utils/UserFacingError';
import { type ExpenseOptions, type ExpenseResult, submitExpenseTransaction } from './submitExpenseTransaction';

/** Records what the clinic spent on one of a patient's treatments, or corrects it. */
export const submitPatientExpenseTransaction = async (
  db: Kysely<ClinicDatabase>,
  { patientId, ...expense }: ExpenseOptions & { patientId: string | null | undefined },
): Promise<ExpenseResult> => {
  if (!patientId) throw new UserFacingError('لا يمكن تسجيل نفقة دون تحديد المريض');
  // Undefined and null differ on a correction: undefined leaves the treatment untouched, while
  // null would remove it and is refused below. A new expense needs an id either way.
  const treatmentId = expense.values.treatment_id;
  // A correction without a treatment keeps the stored one.
  if (treatmentId === undefined && expense.existingId) return submitExpenseTransaction(db, expense);
  if (!treatmentId) throw new UserFacingError('يجب اختيار معالجة لتسجيل النفقة');
  const treatment = await db
    .selectFrom('treatments')
    .select('patient_profile_id')
    .where('id', '=', treatmentId)
    .executeTakeFirst();
  if (!treatment) throw new UserFacingError('المعالجة المحددة غير موجودة');
  if (treatment.patient_profile_id !== patientId) throw new UserFacingError('المعالجة المحددة لا تعود لهذا المريض');
  return submitExpenseTransaction(db, expense);
};
