/*
 * Runs submitDiscount against a fresh test database and reads both tables back. Three stored
 * treatments match the three passed by default, so each test overrides just what it is about. The
 * cases cover the stored prices and discounts, percentages, differences too small to show, and the
 * refusal when a treatment no longer matches what the user saw.
 */
import { beforeEach, expect, it } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { changedMeanwhileError, submitDiscount } from './submitDiscount';

let db: Awaited<ReturnType<typeof openTestDatabase>>['db'];
beforeEach(async () => {
  const database = await openTestDatabase();
  db = database.db;
  await db
    .insertInto('treatments')
    .values([
      { id: 'crown', amount: 280, currency: 'USD', assigned_organization_member_id: 'rana' },
      { id: 'filling', amount: 60, currency: 'USD', assigned_organization_member_id: 'rana' },
      { id: 'check', amount: null, currency: null, assigned_organization_member_id: 'samer' },
    ] as never)
    .execute();
  // Vitest runs a function returned from beforeEach as cleanup after the test.
  return () => database.powersync.close();
});

const crown = { id: 'crown', name: 'تاج', amountBefore: 280, amountAfter: 252 };
const filling = { id: 'filling', name: 'حشوة', amountBefore: 60, amountAfter: 54 };
/**
 * Stored with no price, no currency and a doctor whose prices may not be edited. It still passes,
 * because a null price matches 0 and a price of 0 skips the other two checks.
 */
const check = { id: 'check', name: 'فحص', amountBefore: 0, amountAfter: 0 };
const submit = (options?: Partial<Parameters<typeof submitDiscount>[1]>) =>
  submitDiscount(db, {
    treatments: [crown, filling, check],
    currency: 'USD',
    canEditFinancials: (doctorId) => doctorId === 'rana',
    ...options,
  });
/**
 * Reports whether updated_at is set instead of its value, which depends on the clock.
 */
const amounts = async () => {
  const rows = await db.selectFrom('treatments').select(['id', 'amount', 'updated_at']).orderBy('id').execute();
  return rows.map(({ id, amount, updated_at }) => [id, amount, updated_at !== null]);
};
const discounts = () =>
  db.selectFrom('treatment_discounts').select(['treatment_id', 'type', 'value']).orderBy('treatment_id').execute();

it('lowers the prices and stores the discounts', async () => {
  await submit();
  expect(await amounts()).toEqual([
    ['check', null, false],
    ['crown', 252, true],
    ['filling', 54, true],
  ]);
  expect(await discounts()).toEqual([
    { treatment_id: 'crown', type: 'absolute', value: 28 },
    { treatment_id: 'filling', type: 'absolute', value: 6 },
  ]);
});

it('stores a percentage as such', async () => {
  await submit({ treatments: [crown], percent: 10 });
  expect(await discounts()).toEqual([{ treatment_id: 'crown', type: 'ratio', value: 10 }]);
});

// A stored 33.333… against an entered 33.33 differs by about 0.003, which is zero at display
// precision. The filling therefore gets neither a new price nor a discount, while the crown still
// gets its 28.
it('lowers no price that only had more decimals than are shown', async () => {
  await db
    .updateTable('treatments')
    .set({ amount: 100 / 3 })
    .where('id', '=', 'filling')
    .execute();
  await submit({ treatments: [crown, { ...filling, amountBefore: 100 / 3, amountAfter: 33.33 }] });
  expect(await discounts()).toEqual([{ treatment_id: 'crown', type: 'absolute', value: 28 }]);
});

// Each change breaks one condition for the crown. Moving it to the other doctor fails because
// canEditFinancials accepts rana alone.
it.each<[string, () => Promise<unknown>]>([
  ['the price', () => db.updateTable('treatments').set({ amount: 300 }).where('id', '=', 'crown').execute()],
  ['the currency', () => db.updateTable('treatments').set({ currency: 'EUR' }).where('id', '=', 'crown').execute()],
  [
    'the doctor',
    () =>
      db
        .updateTable('treatments')
        .set({ assigned_organization_member_id: 'samer' })
        .where('id', '=', 'crown')
        .execute(),
  ],
  ['the existence', () => db.deleteFrom('treatments').where('id', '=', 'crown').execute()],
])('changes nothing and throws if %s of a treatment has changed meanwhile', async (_, change) => {
  await change();
  // Read after the change, so the comparison below shows that submitting altered nothing further.
  const before = await amounts();
  // The message names the crown alone, though the filling was submitted with it.
  await expect(submit()).rejects.toThrow(changedMeanwhileError(['تاج']));
  expect(await amounts()).toEqual(before);
  expect(await discounts()).toEqual([]);
});
