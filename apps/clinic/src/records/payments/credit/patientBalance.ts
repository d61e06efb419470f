import { isLegacySyrianPound, roundToCents } from '@quorvelane/domain/currencies';
import { isSypResidualEmpty } from '@quorvelane/domain/syrianPounds';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { PATIENT_CREDIT_DEPOSIT_KINDS, PATIENT_CREDIT_WITHDRAWAL_KINDS } from '@quorvelane/domain/transactionKinds';
import { type Kysely, sql } from 'kysely';
import { among } from '#/library/data/among';
import { rememberBuilders } from '#/library/data/rememberBuilders';
import { creditEffectiveCurrencySql, creditSignedAmountSql } from '#/records/patients/patientCreditSql';

/**
 * A patient's credit by currency: paid in advance, and not used for a treatment yet. Below 0 when too much was used.
 */
export type BalancesByCurrency = Readonly<Record<string, number>>;

/** The transactions that make up a patient's credit. */
export const patientCreditRows = (db: Kysely<ClinicDatabase>, patientProfileId: string) =>
  db
    .selectFrom('transactions')
    .where('patient_profile_id', '=', patientProfileId)
    .where('paid_at', 'is not', null)
    .where(sql<boolean>`kind in ${among([...PATIENT_CREDIT_DEPOSIT_KINDS, ...PATIENT_CREDIT_WITHDRAWAL_KINDS])}`);

export const creditBalanceSql = sql<number>`coalesce(sum(${creditSignedAmountSql}), 0)`;

type Asked = { patientProfileId: string };

export const buildPatientBalanceByCurrencyQuery = rememberBuilders(
  ({ patientProfileId }: Asked) =>
    (db: Kysely<ClinicDatabase>) =>
      patientCreditRows(db, patientProfileId)
        .select([creditEffectiveCurrencySql.as('currency'), creditBalanceSql.as('balance')])
        .groupBy(creditEffectiveCurrencySql),
);

export const toBalancesByCurrency = (
  rows: readonly { currency: string | null; balance: number }[],
): BalancesByCurrency => Object.fromEntries(rows.map(({ currency, balance }) => [currency ?? '', Number(balance)]));

/** The credit as it is now; within a transaction, as the transaction sees it. */
export const getPatientBalanceByCurrency = async (db: Kysely<ClinicDatabase>, asked: Asked) =>
  toBalancesByCurrency(await buildPatientBalanceByCurrencyQuery(asked)(db).execute());

/** Less than one old pound is only a remainder of the redenomination. */
const isNothing = (currency: string, amount: number) =>
  amount === 0 || (isLegacySyrianPound(currency) && isSypResidualEmpty(amount));

/** The balances to display, negative ones included. */
export const creditToShow = (balances: BalancesByCurrency): [currency: string, amount: number][] =>
  Object.entries(balances)
    .map(([currency, amount]): [string, number] => [currency, roundToCents(amount)])
    .filter(([currency, amount]) => !isNothing(currency, amount));
