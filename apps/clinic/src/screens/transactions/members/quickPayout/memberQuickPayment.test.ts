/*
 * Runs the payable treatments query and the payout submission against a test database, with no
 * screen involved. The five treatments differ in currency, in what the patient paid, in what the
 * member already received or in their doctor, and each expected share is 0.4 times a money amount.
 * `owed` runs the query with defaults that a test may override, and the last test calls it again
 * after a payout to see that nothing is left.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildMemberPayableTreatmentsQuery } from './createBuildMemberPayableTreatmentsQuery';
import { submitMemberQuickPayment } from './submitMemberQuickPayment';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;

beforeEach(async () => {
  clinic = await openTestDatabase();
  // The submission reads the organization of the payout from this row and throws without it. The
  // patient's organization matters too, since the query keeps only treatments whose patient
  // belongs to the given one.
  await clinic.insert('user_organization_associations', { id: 'rana', organization_id: 'clinic' });
  await clinic.insert('patient_profiles', { id: 'huda', organization_id: 'clinic' });
  const treatment = (id: string, day: number, more: object = {}) => ({
    id,
    patient_profile_id: 'huda',
    assigned_organization_member_id: 'rana',
    assigned_organization_member_profit_share: 0.4,
    amount: 300,
    currency: 'USD',
    created_at: `2026-01-0${day}`,
    ...more,
  });
  await clinic.insert(
    'treatments',
    treatment('crown', 1),
    treatment('filling', 2),
    treatment('euros', 3, { currency: 'EUR' }),
    treatment('unpaid', 4),
    treatment('colleague', 5, { assigned_organization_member_id: 'sami' }),
  );
  // `more` is spread last so that it can replace the currency or the kind. The id joins treatment
  // and amount, so two equal amounts for one treatment would clash.
  const money = (treatment_id: string, amount: number, more: object = {}) => ({
    id: `${treatment_id} ${amount}`,
    treatment_id,
    amount,
    currency: 'USD',
    kind: 'paid_by_patient_to_organization',
    paid_at: '2026-02-01',
    ...more,
  });
  const toRana = {
    kind: 'paid_by_organization_to_organization_member',
    payee_organization_association_id: 'rana',
  };
  await clinic.insert(
    'transactions',
    money('crown', 100),
    money('crown', 25, toRana),
    money('filling', 200),
    money('filling', 80, toRana),
    money('euros', 50, { currency: 'EUR' }),
    money('colleague', 100),
  );
});
afterEach(() => clinic.powersync.close());

const owed = async (options: Partial<Parameters<typeof createBuildMemberPayableTreatmentsQuery>[0]> = {}) => {
  const readable = { own: true, others: true };
  const viewer = { bills: { memberId: 'me', ...readable }, prices: readable, toothNumbering: 'FDI' as never };
  const build = createBuildMemberPayableTreatmentsQuery({
    memberId: 'rana',
    organizationId: 'clinic',
    includeUnrealized: false,
    viewer,
    currency: 'USD',
    ...options,
  });
  const rows = await build(clinic.db).execute();
  return rows.map((row) => [row.id, row.remaining_amount, row.progress_paid, row.progress_total]);
};

it('lists what is left of the member’s share of what patients paid, or of the whole price', async () => {
  // For the crown, 100 paid × 0.4 = 40, less the 25 paid out, leaves 15. The filling earned 80 and
  // 80 was paid out, so it drops out.
  expect(await owed()).toEqual([
    ['crown', 15, 25, 40],
    ['euros', 20, 0, 20],
  ]);
  // On the whole price each share is 300 × 0.4 = 120, so the filling is back with 120 - 80 = 40.
  // The euros stay last because their currency is not the requested USD.
  expect(await owed({ includeUnrealized: true })).toEqual([
    ['unpaid', 120, 0, 120],
    ['filling', 40, 80, 120],
    ['crown', 95, 25, 120],
    ['euros', 120, 0, 120],
  ]);
});

it('lists a preselected treatment first, or only the treatments that are asked for', async () => {
  expect((await owed({ preselectedId: 'euros' })).map(([id]) => id)).toEqual(['euros', 'crown']);
  // The filling is asked for but has nothing left, so `ids` narrows the list without forcing a
  // settled treatment into it.
  expect((await owed({ ids: ['crown', 'filling'] })).map(([id]) => id)).toEqual(['crown']);
});

it('records a payout with its treatments, but without their patients', async () => {
  // The euro share is settled with 22 USD, so both items are handed over in one currency, as the
  // submission demands.
  const items = [
    { id: 'crown', amount: 15, currency: 'USD' },
    { id: 'euros', amount: 20, currency: 'EUR', enteredCurrency: 'USD', enteredAmount: 22 },
  ];
  await submitMemberQuickPayment(clinic.db, { treatmentAmountsById: items, memberId: 'rana', notes: null });
  expect(await owed()).toEqual([]);
  // The transactions from the setup have no payment group, so this finds the new payout alone.
  const rows = await clinic.db
    .selectFrom('transactions')
    .select(['treatment_id', 'patient_profile_id', 'organization_id', 'payee_organization_association_id', 'kind'])
    .where('payment_group_id', 'in', (query) =>
      query.selectFrom('payment_groups').select('id').where('kind', '=', 'member_payout'),
    )
    .execute();
  const row = {
    patient_profile_id: null,
    organization_id: 'clinic',
    payee_organization_association_id: 'rana',
    kind: 'paid_by_organization_to_organization_member',
  };
  // `arrayContaining` would accept extra rows, hence the separate check of the length. The query
  // sets no order, so the rows are compared without one.
  expect(rows).toHaveLength(2);
  expect(rows).toEqual(expect.arrayContaining(['crown', 'euros'].map((treatment_id) => ({ ...row, treatment_id }))));
});
