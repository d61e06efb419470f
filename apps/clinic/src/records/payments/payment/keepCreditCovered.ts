import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { UserFacingError } from '#/utils/UserFacingError';
import { getPatientBalanceByCurrency } from '../credit/patientBalance';

const TOLERANCE = 0.000001;

type Options = {
  patientId: string | null | undefined;
  /** False for members who may not read all credit: their device has credit that was used, but not its deposits. */
  isCreditKnown: boolean;
  /** The message for the user when nothing is written. */
  refusal: string;
};

/**
 * Runs `write`, and throws if it made a patient's credit negative. Call it within a database transaction, which the
 * error rolls back.
 */
export const keepCreditCovered = async (
  transaction: Kysely<ClinicDatabase>,
  { patientId, isCreditKnown, refusal }: Options,
  write: () => Promise<void>,
): Promise<void> => {
  if (!patientId || !isCreditKnown) return write();
  const asked = { patientProfileId: patientId };
  const before = await getPatientBalanceByCurrency(transaction, asked);
  await write();
  const after = await getPatientBalanceByCurrency(transaction, asked);
  // Two offline devices may have overdrawn the credit already. Changes that don't make it worse are allowed.
  const isOverdrawn = Object.entries(after).some(
    ([currency, credit]) => credit < -TOLERANCE && credit < (before[currency] ?? 0),
  );
  if (isOverdrawn) throw new UserFacingError(refusal);
};
