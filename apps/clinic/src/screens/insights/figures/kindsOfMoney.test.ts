/*
 * Checks how each kind of transaction counts in four separate sums: wallet totals, daily ledger
 * sums, patient credit and the insights figures. For every kind, a fresh test database gets one
 * paid transaction of 100 and one unpaid transaction of 7. The four sums are then read through
 * their own queries and compared with that kind's row in the table of expectations.
 */
import type { TransactionKind } from '@quorvelane/domain/transactionKinds';
import { expect, it } from 'vitest';
import { createListIndexes } from '#/library/data/createListIndexes';
import { createBuildDailyTransactionSumsQuery } from '#/records/ledger/daySums/createBuildDailyTransactionSumsQuery';
import { EMPTY_TRANSACTION_FILTERS } from '#/records/ledger/transactionFilters';
import { createBuildWalletTotalsByWalletQuery } from '#/records/money/walletTotals/walletTotalsQueries';
import { getPatientBalanceByCurrency } from '#/records/payments/credit/patientBalance';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildKPIQuery } from './insightsQueries';

type Sums = {
  /** The wallet, where a patient's credit lies from the day on which it is left. */
  wallet: number;
  /** The day in the ledger, where credit counts once it pays for a treatment. */
  ledger: number;
  /** The patient's credit. */
  credit: number;
  /**
   * The one insights column that rises by 100, or null if none does. Money going out is positive
   * here: an expense is -100 in the wallet but 100 in total_expenses.
   */
  insights: 'total_collected' | 'total_expenses' | 'total_doctor_profit' | null;
};

/** What 100 dollars of each kind do to each sum. */
const SUMS: Readonly<Record<TransactionKind, Sums>> = {
  paid_by_patient_to_organization: { wallet: 100, ledger: 100, credit: 0, insights: 'total_collected' },
  patient_credit_applied_to_treatment: { wallet: 0, ledger: 100, credit: -100, insights: 'total_collected' },
  paid_by_patient_as_credit: { wallet: 100, ledger: 0, credit: 100, insights: null },
  paid_by_organization_as_expense: { wallet: -100, ledger: -100, credit: 0, insights: 'total_expenses' },
  paid_by_organization_to_organization_member: {
    wallet: -100,
    ledger: -100,
    credit: 0,
    insights: 'total_doctor_profit',
  },
  added_to_organization_capital: { wallet: 100, ledger: 100, credit: 0, insights: null },
  deducted_from_organization_capital: { wallet: -100, ledger: -100, credit: 0, insights: null },
  transferred_out_of_wallet: { wallet: -100, ledger: -100, credit: 0, insights: null },
  transferred_into_wallet: { wallet: 100, ledger: 100, credit: 0, insights: null },
};

// The Record type demands an entry for every TransactionKind, so a newly added kind fails type
// checking until its effects are stated, and then gets its own test case.
it.each(Object.entries(SUMS))('counts %s in each sum to which it belongs, once it is paid', async (kind, expected) => {
  const { db, insert, powersync } = await openTestDatabase();
  await createListIndexes(powersync);
  // The payment at 09:00 falls inside the single UTC day that runs from one midnight to the next.
  const [start, paid_at, end] = ['2026-05-14T00:00:00.000Z', '2026-05-14T09:00:00.000Z', '2026-05-15T00:00:00.000Z'];
  await insert('user_organization_associations', { id: 'rana', organization_id: 'clinic', roles: '["doctor"]' });
  await insert('patient_profiles', { id: 'layan', organization_id: 'clinic' });
  await insert('treatments', { id: 'crown', patient_profile_id: 'layan', assigned_organization_member_id: 'rana' });
  // Every kind gets the same patient, treatment and payee, so differences between the sums come
  // from the kind alone.
  const money = {
    id: 'money',
    kind,
    amount: 100,
    currency: 'USD',
    organization_id: 'clinic',
    patient_profile_id: 'layan',
    treatment_id: 'crown',
    payee_organization_association_id: 'rana',
    paid_at,
  };
  // The second transaction is due within the same period but has no paid_at. Were it counted, an
  // expense would show -107 in the wallet instead of -100.
  await insert('transactions', money, { ...money, id: 'promised', amount: 7, paid_at: null, due_at: paid_at });

  const wallets = await createBuildWalletTotalsByWalletQuery('clinic', null, { includeCredits: true })(db).execute();
  const days = [['2026-05-14', start, end]] as const;
  const [day] = await createBuildDailyTransactionSumsQuery(
    'clinic',
    EMPTY_TRANSACTION_FILTERS,
    'USD',
    days,
  )(db).execute();
  // No credit is inserted beforehand, so applying 100 to a treatment is expected to take the
  // balance down to -100, not stop at zero.
  const credit = await getPatientBalanceByCurrency(db, { patientProfileId: 'layan' });
  const [figures] = await createBuildKPIQuery('clinic', 'USD', new Date(start), new Date(end))(db).execute();
  // A missing row leaves these undefined, which does not equal the expected 0, so the test fails.
  // A missing wallet, day or USD balance, by contrast, counts as 0 below.
  const { total_collected, total_expenses, total_doctor_profit } = figures ?? {};
  // All three insights columns start at 0 and the named one is overwritten: total_expenses gives
  // 0, 100 and 0. Spreading null adds nothing, so the other kinds expect three zeros, which also
  // catches money landing in a wrong column.
  expect({
    wallet: wallets[0]?.total ?? 0,
    ledger: day?.total ?? 0,
    credit: credit.USD ?? 0,
    insights: { total_collected, total_expenses, total_doctor_profit },
  }).toEqual({
    ...expected,
    insights: {
      ...{ total_collected: 0, total_expenses: 0, total_doctor_profit: 0 },
      ...(expected.insights && { [expected.insights]: 100 }),
    },
  });
  await powersync.close();
});
