/*
 * Asks for each tab whether the member has any rows at all, which tells an account without rows
 * from filters that match nothing. Each tab has its own query without filters and is told whether
 * its filters are active.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useMemo } from 'react';
import { useOrganization } from '#/library/user/organizationContext';
import { useIsTabCompletelyEmpty } from '../accounts/useIsTabCompletelyEmpty';
import { hasTabFilters, type MemberPageState, type MemberTab } from './memberPage';
import { createBuildMemberTransactionsQuery } from './payments/memberPayouts';

/**
 * Selects by the member alone, so treatments count here even if nobody has paid for them.
 */
const createBuildAllTreatmentsQuery = (memberId: string) => (db: Kysely<ClinicDatabase>) =>
  db.selectFrom('treatments').where('assigned_organization_member_id', '=', memberId).select('id');

/** Which tabs of a member's account have no rows, even without filters. */
export const useEmptyMemberTabs = (memberId: string, state: MemberPageState): Record<MemberTab, boolean> => {
  const { organizationId } = useOrganization();
  // The builder is memoized to stay the same function until the member changes.
  const treatments = useIsTabCompletelyEmpty({
    buildUnfilteredQuery: useMemo(() => createBuildAllTreatmentsQuery(memberId), [memberId]),
    name: 'member:any-treatments',
    hasActiveFilters: hasTabFilters(state, 'treatments'),
  });
  const transactions = useIsTabCompletelyEmpty({
    buildUnfilteredQuery: useMemo(
      () => createBuildMemberTransactionsQuery({ organizationId, memberId }),
      [organizationId, memberId],
    ),
    name: 'member:any-payouts',
    hasActiveFilters: hasTabFilters(state, 'transactions'),
  });
  // Stays the same object until one of the answers changes.
  return useMemo(() => ({ treatments, transactions }), [treatments, transactions]);
};
