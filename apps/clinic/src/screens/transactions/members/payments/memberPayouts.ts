/*
 * Describes a member's payouts as conditions for the shared payments query, which the tab and the
 * query builder below both use. The unary plus before the kind keeps SQLite from using an index on
 * that column, leaving the lookup to the payee. Ids run downwards, and missing filters count as
 * none.
 */
import { MEMBER_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import { sql } from 'kysely';
import { among } from '#/library/data/among';
import { accountPaymentConditions } from '#/screens/transactions/accounts/payments/accountPaymentConditions';
import { createBuildAccountPaymentsQuery } from '#/screens/transactions/accounts/payments/createBuildAccountPaymentsQuery';
import type { MemberTransactionsFilters } from '../memberPage';

type Options = { organizationId: string; memberId: string; filters?: Partial<MemberTransactionsFilters> };

/** What the clinic paid a member. */
export const memberPayouts = ({ organizationId, memberId, filters = {} }: Options) => ({
  organizationId,
  conditions: [
    sql<boolean>`transactions.payee_organization_association_id = ${memberId}`,
    sql<boolean>`+transactions.kind in ${among(MEMBER_PAYMENT_KINDS)}`,
    ...accountPaymentConditions(filters),
  ],
  idOrder: 'desc' as const,
});

export const createBuildMemberTransactionsQuery = (options: Options) =>
  createBuildAccountPaymentsQuery(memberPayouts(options));
