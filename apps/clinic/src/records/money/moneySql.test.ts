/*
 * Runs the SQL expressions for wallets, patient credit and displayed currency over the same few
 * transactions. Each row differs in its kind, or in whether an amount in the preferred currency
 * was recorded, and together they show how these decide currency and sign.
 */
import type { TransactionKind } from '@quorvelane/domain/transactionKinds';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { creditEffectiveCurrencySql, creditSignedAmountSql } from '../patients/patientCreditSql';
import { transactionDisplayCurrencySql } from './convertedAmountSql';
import { defaultWalletOfCurrenciesSql, signedWalletAmountSql, walletCurrencySql } from './moneySql';

let database: Awaited<ReturnType<typeof openTestDatabase>>;
beforeAll(async () => {
  database = await openTestDatabase();
});
afterAll(() => database.powersync.close());

/**
 * Stores a transaction in USD. `received` lists its amounts in the currency `receivedIn`, oldest
 * first.
 */
const pay = async (id: string, kind: TransactionKind, amount: number, receivedIn?: string, received?: number[]) => {
  await database.db
    .insertInto('transactions')
    .values({ id, kind, amount, currency: 'USD', preferred_display_currency: receivedIn ?? null })
    .execute();
  // Each later amount gets a later `updated_at`, which makes the last one the newest.
  for (const [index, other] of (received ?? []).entries()) {
    await database.db
      .insertInto('transaction_other_currency_amounts')
      .values({
        id: `${id}-${index}`,
        transaction_id: id,
        currency: receivedIn,
        amount: other,
        updated_at: `2026-01-0${index + 1}`,
      })
      .execute();
  }
};

it('counts each row in its wallet’s currency and with its sign', async () => {
  await pay('treatment', 'paid_by_patient_to_organization', 110, 'EUR', [90, 100]);
  await pay('expense', 'paid_by_organization_as_expense', 40);
  await pay('unknown rate', 'paid_by_patient_to_organization', 7, 'EUR');
  await pay('capital', 'deducted_from_organization_capital', 5, 'EUR');
  await pay('credit', 'paid_by_patient_as_credit', 30, 'SYP', [3900]);
  await pay('applied', 'patient_credit_applied_to_treatment', 10, 'SYP', [1300]);

  const rows = await database.db
    .selectFrom('transactions')
    .select((builder) => [
      'id',
      transactionDisplayCurrencySql.as('shown'),
      walletCurrencySql().as('currency'),
      signedWalletAmountSql().as('amount'),
      creditEffectiveCurrencySql.as('creditCurrency'),
      creditSignedAmountSql.as('credit'),
      defaultWalletOfCurrenciesSql(builder, ['EUR']).as('isEuro'),
    ])
    .execute();
  // The values follow the order of the select, without the id. The treatment counts 100, its
  // newest amount in EUR, not 90. Without a recorded amount, the row still belongs to the EUR
  // wallet, but its amount is null rather than 7. Capital stays in USD although EUR is preferred.
  expect(Object.fromEntries(rows.map(({ id, ...row }) => [id, Object.values(row)]))).toEqual({
    treatment: ['EUR', 'EUR', 100, 'USD', -110, 1],
    expense: ['USD', 'USD', -40, 'USD', -40, 0],
    'unknown rate': ['USD', 'EUR', null, 'USD', -7, 1],
    capital: ['USD', 'USD', -5, 'USD', -5, 0],
    credit: ['SYP', 'SYP', 3900, 'USD', 30, 0],
    applied: ['SYP', 'SYP', 1300, 'SYP', -1300, 0],
  });
});
