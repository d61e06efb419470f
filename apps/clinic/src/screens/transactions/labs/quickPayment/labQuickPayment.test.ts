/*
 * Runs the payables query, the submit function and the form check of a lab's quick payment, the
 * first two against a real test database. Each test starts from the same seeded work and payments,
 * some of which must not be listed. `owed` reduces the query's rows to id and remaining amount, so
 * that one comparison covers choice, order and sums, and the submit tests use it again to see what
 * a payment changed.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { NO_PAYABLES } from '#/records/payments/quickPayment/quickPaymentForm';
import { openTestDatabase } from '#test/openTestDatabase';
import { createBuildLabPayableItemsQuery } from './createBuildLabPayableItemsQuery';
import { submitLabQuickPayment } from './submitLabQuickPayment';
import { validateLabQuickPayment } from './validateLabQuickPayment';

let clinic: Awaited<ReturnType<typeof openTestDatabase>>;
const pounds = 'SYP_adjusted2026';

beforeEach(async () => {
  clinic = await openTestDatabase();
  await clinic.insert(
    'patient_profiles',
    { id: 'huda', first_name: 'هدى', organization_id: 'clinic' },
    { id: 'omar', organization_id: 'elsewhere' },
  );
  await clinic.insert(
    'treatments',
    { id: 'crown', patient_profile_id: 'huda', assigned_organization_member_id: 'rana', currency: 'USD' },
    { id: 'bridge', patient_profile_id: 'huda', assigned_organization_member_id: 'sami', currency: 'USD' },
    { id: 'abroad', patient_profile_id: 'omar', currency: 'USD' },
  );
  // `day` must have one digit, since it is set behind a fixed zero. `more` comes last, so it can
  // replace the lab, treatment or currency.
  const work = (id: string, amount: number, day: number, more: object = {}) => ({
    id,
    lab_id: 'lab',
    treatment_id: 'crown',
    amount,
    currency: 'USD',
    created_at: `2026-01-0${day}`,
    ...more,
  });
  // Inserted out of date order, so that a query without sorting would fail. The last three must
  // not be listed for this lab and organization: one is settled, one is for a patient of another
  // organization, and one belongs to another lab.
  await clinic.insert(
    'lab_work_items',
    work('late', 30, 5),
    work('early', 20, 2),
    work('pounds', 5000, 1, { currency: pounds }),
    work('colleague', 40, 3, { treatment_id: 'bridge' }),
    work('paid', 10, 1),
    work('abroad', 10, 1, { treatment_id: 'abroad' }),
    work('other lab', 10, 1, { lab_id: 'other' }),
  );
  const payment = { kind: 'paid_by_organization_as_expense', currency: 'USD' };
  // The first settles `paid`, 10 of 10, and the second leaves 30 - 12.5 = 17.5 of `late`. The
  // third has no `paid_at`, so it doesn't count, and `early` still owes its full 20.
  await clinic.insert(
    'transactions',
    { ...payment, id: '1', lab_work_item_id: 'paid', amount: 10, paid_at: '2026-02-01' },
    { ...payment, id: '2', lab_work_item_id: 'late', amount: 12.5, paid_at: '2026-02-01' },
    { ...payment, id: '3', lab_work_item_id: 'early', amount: 20, paid_at: null },
  );
});
afterEach(() => clinic.powersync.close());

type Options = Partial<Parameters<typeof createBuildLabPayableItemsQuery>[0]>;
/**
 * Defaults to a viewer who may read all bills. The given options are spread last, so a test can
 * replace any default, the viewer included.
 */
const owed = async (options: Options = {}) => {
  const bills = { memberId: 'rana', own: true, others: true };
  const viewer = { bills, prices: { own: true, others: true }, toothNumbering: 'FDI' as never };
  const build = createBuildLabPayableItemsQuery({
    labId: 'lab',
    organizationId: 'clinic',
    viewer,
    currency: 'USD',
    ...options,
  });
  const rows = await build(clinic.db).execute();
  return rows.map(({ id, remaining_amount }) => [id, remaining_amount]);
};

it('lists what the lab is owed in the payment’s currency first, the oldest before the rest', async () => {
  // `pounds` is the oldest work of these but comes last, because the payment's currency sorts
  // before the date.
  const rows = [
    ['early', 20],
    ['colleague', 40],
    ['late', 17.5],
    ['pounds', 5000],
  ];
  expect(await owed()).toEqual(rows);
  // Only the preselected row moves to the front; the others keep their order behind it.
  expect(await owed({ preselectedId: 'pounds' })).toEqual([rows[3], ...rows.slice(0, 3)]);
  expect(await owed({ currency: pounds })).toEqual([rows[3], ...rows.slice(0, 3)]);
  // `paid` is asked for by id, yet stays out because nothing is left of it.
  expect(await owed({ ids: ['late', 'paid'] })).toEqual([rows[2]]);
  // `abroad` has the same lab id, so only the patient's organization separates it from the others.
  expect(await owed({ organizationId: 'elsewhere' })).toEqual([['abroad', 10]]);
});

it('leaves out work whose payments the member may not read', async () => {
  const bills = { memberId: 'rana', own: true, others: false };
  const viewer = { bills, prices: { own: true, others: true }, toothNumbering: 'FDI' as never };
  // `colleague` drops out, as its treatment `bridge` is assigned to `sami`, while the rest hang on
  // `crown`, which is assigned to `rana`.
  expect((await owed({ viewer })).map(([id]) => id)).toEqual(['early', 'late', 'pounds']);
});

const details = { notes: 'نقدًا', paidAt: '2026-05-04T10:00:00.000Z', createdByMemberId: 'rana' };

it('records a payment with its work, treatment and patient', async () => {
  // The works are billed in two currencies, but both are handed over in USD: the first was entered
  // as 38.47 USD for 5000 of its own currency. This is what lets them share one payment. Each
  // amount settles its work in full.
  const items = [
    { id: 'pounds', amount: 5000, currency: pounds, enteredCurrency: 'USD', enteredAmount: 38.47 },
    { id: 'colleague', amount: 40, currency: 'USD' },
  ];
  await submitLabQuickPayment(clinic.db, { itemAmountsById: items, ...details });
  expect(await owed()).toEqual([
    ['early', 20],
    ['late', 17.5],
  ]);
  // The seeded transactions have no payment group, so this condition picks out those that the
  // submit wrote.
  const rows = await clinic.db
    .selectFrom('transactions')
    .selectAll()
    .where('payment_group_id', 'is not', null)
    .execute();
  // The items carry neither patient nor organization, so these values show that the submit looked
  // them up from the work.
  const shared = {
    kind: 'paid_by_organization_as_expense',
    organization_id: 'clinic',
    patient_profile_id: 'huda',
    paid_at: details.paidAt,
  };
  expect(rows).toHaveLength(2);
  // The rows may come in any order; the length check before this rules out extra ones.
  expect(rows).toEqual(
    expect.arrayContaining([
      expect.objectContaining({ ...shared, lab_work_item_id: 'pounds', treatment_id: 'crown', currency: pounds }),
      expect.objectContaining({ ...shared, lab_work_item_id: 'colleague', treatment_id: 'bridge', currency: 'USD' }),
    ]),
  );
  const groups = await clinic.db.selectFrom('payment_groups').select(['kind', 'notes']).execute();
  expect(groups).toEqual([{ kind: 'lab_payment', notes: 'نقدًا' }]);
});

it('records nothing when one of the works was deleted', async () => {
  // `early` exists and `gone` doesn't, so half of the payment could have been written.
  const items = ['early', 'gone'].map((id) => ({ id, amount: 10, currency: 'USD' }));
  await expect(submitLabQuickPayment(clinic.db, { itemAmountsById: items, ...details })).rejects.toThrow();
  expect(await clinic.db.selectFrom('payment_groups').selectAll().execute()).toEqual([]);
  // The full 20 is still owed, so the share for the existing work was not kept either.
  expect((await owed({ ids: ['early'] }))[0]).toEqual(['early', 20]);
});

it('reports a missing amount and a missing choice', () => {
  // The shared form names its fields after treatments for lab work too, which is why the error for
  // a missing choice is under `treatmentAmountsById`.
  const values = { organizationId: 'clinic', currency: 'USD', treatments: NO_PAYABLES, treatmentAmountsById: [] };
  expect(validateLabQuickPayment({ ...values, amount: '' }, String)).toEqual({
    treatmentAmountsById: 'يجب اختيار عمل مخبري واحد على الأقل',
    amount: 'يجب إدخال المبلغ',
  });
});
