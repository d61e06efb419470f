import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { UserFacingError } from '#/utils/UserFacingError';
import { getPatientBalanceByCurrency } from '../credit/patientBalance';

const TOLERANCE = 0.000001;

type Options = {
  patientId: string | null | undefined;
  /** False for who doesn't read all credit: on such a device, credit that was used seems never to have been paid. */
  isCreditKnown: boolean;
  /** Why nothing was written. */
  refusal: string;
};

/**
 * Changes a patient's credit, unless more of it would then be used than was paid. Call it in a transaction: the error
 * rolls it back.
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
  // What two devices overdrew can still be corrected, step by step.
  const isOverdrawn = Object.entries(after).some(
    ([currency, credit]) => credit < -TOLERANCE && credit < (before[currency] ?? 0),
  );
  if (isOverdrawn) throw new UserFacingError(refusal);
};
