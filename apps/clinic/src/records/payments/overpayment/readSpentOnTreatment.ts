import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { isOfKind, MEMBER_PAYMENT_KINDS, ORG_EXPENSE_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, sql } from 'kysely';
import { amountInCurrencySql, transactionDisplayCurrencySql } from '#/records/money/convertedAmountSql';
import { getFullName } from '#/utils/getFullName';

type Spent = { payee: string; amounts: { currency: string | null; amount: number | null }[] };

/** What the clinic has paid for a treatment, as it was handed over: to labs, to doctors, and for everything else. */
export const readSpentOnTreatment = async (db: Kysely<ClinicDatabase>, treatmentId: string): Promise<Spent[]> => {
  const rows = await db
    .selectFrom('transactions')
    .leftJoin('lab_work_items', 'lab_work_items.id', 'transactions.lab_work_item_id')
    .leftJoin('labs', 'labs.id', 'lab_work_items.lab_id')
    .leftJoin('user_organization_associations as member', 'member.id', 'transactions.payee_organization_association_id')
    .where('transactions.treatment_id', '=', treatmentId)
    .where('transactions.kind', 'in', [...MEMBER_PAYMENT_KINDS, ...ORG_EXPENSE_KINDS])
    .where('transactions.paid_at', 'is not', null)
    .groupBy(['transactions.kind', 'labs.id', 'member.id', sql`currency_paid`])
    // Labs first, then members, then what went to neither.
    .orderBy('labs.id', 'desc')
    .orderBy('member.id', 'desc')
    .select([
      'transactions.kind',
      'transactions.lab_work_item_id',
      'labs.name as lab_name',
      sql<string | null>`(select first_name from user_profiles where user_id = member.user_id)`.as('first_name'),
      sql<string | null>`(select last_name from user_profiles where user_id = member.user_id)`.as('last_name'),
      transactionDisplayCurrencySql.as('currency_paid'),
      sql<number | null>`sum(${amountInCurrencySql('transactions', transactionDisplayCurrencySql)})`.as('amount'),
    ])
    .execute();
  const spent = new Map<string, Spent>();
  for (const { kind, lab_work_item_id, lab_name, currency_paid, amount, ...member } of rows) {
    const expense = lab_work_item_id ? lab_name || 'المخبر' : 'نفقات أخرى';
    const payee = isOfKind(MEMBER_PAYMENT_KINDS, kind) ? getFullName(member) || 'الطبيب' : expense;
    const { amounts } = spent.get(payee) ?? { amounts: [] };
    spent.set(payee, { payee, amounts: [...amounts, { currency: currency_paid, amount }] });
  }
  return [...spent.values()];
};
