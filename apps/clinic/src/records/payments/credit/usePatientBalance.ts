import type { Ability } from '@quorvelane/domain/permissions';
import { useMemo } from 'react';
import { skipToken, useLiveQuery } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { buildPatientBalanceByCurrencyQuery, toBalancesByCurrency } from './patientBalance';

/**
 * The right that a patient's credit needs. Without it, a device gets the credit that was applied to the member's own
 * treatments, but no deposits: their sum would look like a debt.
 */
export const CREDIT_READ_ABILITY: Ability = { on: 'non_own_transactions', action: 'read' };

/** A patient's credit by currency; empty for members who may not read it. */
export const usePatientBalance = (patientProfileId: string | null | undefined) => {
  const isReadable = useCan(CREDIT_READ_ABILITY).ok;
  const build = useMemo(
    () => (patientProfileId && isReadable ? buildPatientBalanceByCurrencyQuery({ patientProfileId }) : skipToken),
    [patientProfileId, isReadable],
  );
  const { data, ...query } = useLiveQuery(build, 'patient:credit');
  return { balancesByCurrency: useMemo(() => toBalancesByCurrency(data ?? []), [data]), ...query };
};
