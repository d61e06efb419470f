/*
 * Two reads about the money of one treatment, both giving payees with their amounts. The first
 * sums the paid payouts and expenses booked on the treatment, the second sums the price of its lab
 * work minus what was paid for each item. Both let the database add up per currency and then hand
 * the rows to groupByPayee, so that a payee appears once with a list of amounts.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { isOfKind, MEMBER_PAYMENT_KINDS, ORG_EXPENSE_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, sql } from 'kysely';
import { amountInCurrencySql, transactionDisplayCurrencySql } from '#/records/money/convertedAmountSql';
import { labPaidPerItem } from '#/records/money/labPaidPerItem';
import { getFullName } from '#/utils/getFullName';

type Amount = { currency: string | null; amount: number | null };
type Payee = { payee: string; amounts: Amount[] };

/**
 * Payees are told apart by the text shown for them, so two labs without a name share one entry.
 * The Set keeps the order in which names first appear, so the sort order of the query survives. A
 * payee's amounts may hold the same currency twice, for example when rows of two kinds carry the
 * same name.
 */
const groupByPayee = (rows: readonly (Amount & { payee: string })[]): Payee[] =>
  [...new Set(rows.map(({ payee }) => payee))].map((payee) => ({
    payee,
    amounts: rows.filter((row) => row.payee === payee),
  }));

const UNNAMED_LAB = 'المخبر';

/** What the clinic has paid for a treatment, as it was handed over: to labs, to doctors, and for everything else. */
export const readSpentOnTreatment = async (db: Kysely<ClinicDatabase>, treatmentId: string): Promise<Payee[]> => {
  // Left joins keep the expenses that belong to no lab and no member. Transactions without a
  // payment date are left out, since that money has not been handed over.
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
  return groupByPayee(
    rows.map(({ kind, lab_work_item_id, lab_name, currency_paid: currency, amount, ...member }) => {
      // A lab with a null or empty name falls back to the general word for a lab.
      const expense = lab_work_item_id ? lab_name || UNNAMED_LAB : 'نفقات أخرى';
      // The kind decides first: a payout to a member goes under the member's name even if the row
      // also points to lab work.
      const payee = isOfKind(MEMBER_PAYMENT_KINDS, kind) ? getFullName(member) || 'الطبيب' : expense;
      return { payee, currency, amount };
    }),
  );
};

/** What the clinic still owes labs for their work on a treatment; below 0 where it paid too much. */
export const readOwedToLabs = async (db: Kysely<ClinicDatabase>, treatmentId: string): Promise<Payee[]> => {
  // Grouping by currency keeps a debt in one currency from being offset by an overpayment in
  // another. Within one currency it is offset: items of 100 with 30 paid and 50 with 60 paid give
  // 70 - 10 = 60 for that lab. An item without a price counts as 0.
  const rows = await db
    .selectFrom('lab_work_items')
    .leftJoin('labs', 'labs.id', 'lab_work_items.lab_id')
    .where('lab_work_items.treatment_id', '=', treatmentId)
    .groupBy(['labs.id', 'lab_work_items.currency'])
    .orderBy('labs.id')
    .select([
      'labs.name',
      'lab_work_items.currency',
      sql<number>`sum(coalesce(lab_work_items.amount, 0) - ${labPaidPerItem()})`.as('amount'),
    ])
    .execute();
  return groupByPayee(rows.map(({ name, currency, amount }) => ({ payee: name || UNNAMED_LAB, currency, amount })));
};
