import { sql } from 'kysely';
import { accountPaymentConditions } from '#/screens/transactions/accounts/payments/accountPaymentConditions';
import { createBuildAccountPaymentsQuery } from '#/screens/transactions/accounts/payments/createBuildAccountPaymentsQuery';
import type { MemberTransactionsFilters } from '../memberPage';

type Options = { organizationId: string; memberId: string; filters?: Partial<MemberTransactionsFilters> };

/** What the clinic paid a member. */
export const memberPayouts = ({ organizationId, memberId, filters = {} }: Options) => ({
  organizationId,
  conditions: [
    sql<boolean>`transactions.payee_organization_association_id = ${memberId}`,
    sql<boolean>`+transactions.kind = 'paid_by_organization_to_organization_member'`,
    ...accountPaymentConditions(filters),
  ],
  idOrder: 'desc' as const,
});

export const createBuildMemberTransactionsQuery = (options: Options) =>
  createBuildAccountPaymentsQuery(memberPayouts(options));
