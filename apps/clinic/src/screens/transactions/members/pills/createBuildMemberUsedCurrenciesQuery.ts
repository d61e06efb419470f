import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { MEMBER_PAYMENT_KINDS } from '@quorvelane/domain/transactionKinds';
import type { Kysely } from 'kysely';
import { transactionDisplayCurrencySql } from '#/records/money/convertedAmountSql';
import type { MemberTab } from '../memberPage';

/** The currencies of a member's treatments or, for the tab of payments, those in which the member was paid. */
export const createBuildMemberUsedCurrenciesQuery =
  (memberId: string, tab: MemberTab) => (db: Kysely<ClinicDatabase>) =>
    tab === 'treatments'
      ? db
          .selectFrom('treatments')
          .where('treatments.assigned_organization_member_id', '=', memberId)
          .select('treatments.currency')
          .distinct()
      : db
          .selectFrom('transactions')
          .where('transactions.payee_organization_association_id', '=', memberId)
          .where('transactions.kind', 'in', MEMBER_PAYMENT_KINDS)
          .select(transactionDisplayCurrencySql.as('currency'))
          .distinct();
