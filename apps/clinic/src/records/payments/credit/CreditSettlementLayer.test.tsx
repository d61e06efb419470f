/*
 * Runs the credit settlement layer against a test clinic and checks both what the user sees and
 * which rows a save writes. Tests insert credit and treatments before they open the layer, and the
 * helpers work on the `clinic` that is opened anew for each test. Payable rows are found by
 * treatment id, and their `aria-checked` state tells a full payment (true) from a part payment
 * (mixed) and none (false). A save is judged by the `patient_credit_applied_to_treatment`
 * transactions it leaves and by whether `onClose` was called. `nextId`, `onClose` and `seen` live
 * on between tests.
 */
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import { screen, waitFor } from '@testing-library/react';
import type { Insertable } from 'kysely';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { CreditSettlementLayer } from './CreditSettlementLayer';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  for (const id of ['huda', 'omar']) {
    await clinic.db.insertInto('patient_profiles').values({ id, organization_id: 'clinic' }).execute();
  }
});
afterEach(() => clinic.close());

/**
 * Numbers the payments and also dates the treatments, so the order of calls to `pay` and `treat`
 * matters.
 */
let nextId = 0;
const pay = (row: Partial<Insertable<ClinicDatabase['transactions']>>) =>
  clinic.db
    .insertInto('transactions')
    .values({
      id: String(nextId++),
      patient_profile_id: 'huda',
      organization_id: 'clinic',
      kind: 'paid_by_patient_as_credit',
      currency: 'USD',
      paid_at: '2026-01-01',
      ...row,
    })
    .execute();

/**
 * The date falls as the counter rises, and the list sorts by `created_at` descending, so
 * treatments are served in the order in which a test adds them. Tests pay before they treat, which
 * puts the counter at 1 or more: dates start at 999999 and keep six digits, so they sort as text
 * just as they would as numbers.
 */
const treat = (id: string, amount: number, row: Partial<Insertable<ClinicDatabase['treatments']>> = {}) =>
  clinic.db
    .insertInto('treatments')
    .values({ id, patient_profile_id: 'huda', amount, currency: 'USD', created_at: String(1e6 - nextId++), ...row })
    .execute();

/**
 * Keeps its calls from earlier tests, which is why tests clear it right before the save whose
 * effect they check.
 */
const onClose = vi.fn();
const open = (patientProfileId = 'huda') =>
  clinic.show(<CreditSettlementLayer organizationId="clinic" isOpen {...{ patientProfileId, onClose }} />);

const row = (id: string) => screen.findByTestId(`payable-${id}`);
const textOf = async (id: string) => (await row(id)).textContent;
const left = () => screen.getByText('الرصيد المتبقّي بعد التسوية:').parentElement?.textContent;
const save = () => screen.getByRole('button', { name: 'حفظ' });
/**
 * Reads the applied credit of all patients, so a row written for the wrong one would show up too.
 */
const applied = () =>
  clinic.db
    .selectFrom('transactions')
    .where('kind', '=', 'patient_credit_applied_to_treatment')
    .select(['treatment_id', 'amount'])
    .execute();

it('gives what an unticked treatment would have got to the others, and writes what is on screen', async () => {
  await pay({ amount: 100 });
  await treat('crown', 60);
  await treat('filling', 70);
  const user = await open();

  // The crown takes 60 of the 100, which leaves 40 for the filling and 30 of its 70 unpaid.
  expect(await textOf('filling')).toMatch(/40.*يبقى .*30/);
  expect((await row('filling')).ariaChecked).toBe('mixed');
  expect(await textOf('crown')).toContain('تُسدَّد بالكامل');
  screen.getByText('لن يتبقّى أيّ رصيد بعد هذه التسوية.');

  // Without the crown the filling can have its full 70, and 30 of the credit stays.
  await user.click(await row('crown'));
  expect((await row('crown')).ariaChecked).toBe('false');
  expect(await textOf('filling')).toContain('تُسدَّد بالكامل');
  expect(left()).toContain('30');

  onClose.mockClear();
  await user.click(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await applied()).toEqual([{ treatment_id: 'filling', amount: 70 }]);
  // The count is of distinct treatments, not of rows written.
  const event = { patientId: 'huda', treatmentCount: 1 };
  expect(clinic.track).toHaveBeenCalledWith('transaction:credit_settled', event);
});

// The crown uses up the whole 60, so the filling is unticked and disabled although money is owed
// for it. Unticking the crown frees the 60, which covers part of the 70, hence `mixed`. Ticking it
// again must restore the first state, so the crown keeps its precedence.
it('ticks no treatment for which nothing is left', async () => {
  await pay({ amount: 60 });
  await treat('crown', 60);
  await treat('filling', 70);
  const user = await open();
  const ticks = async () => [(await row('crown')).ariaChecked, (await row('filling')).ariaChecked];
  expect(await ticks()).toEqual(['true', 'false']);
  expect(await textOf('filling')).toContain('لا يبقى لها رصيد');
  expect((await row('filling')).ariaDisabled).toBe('true');

  await user.click(await row('crown'));
  expect(await ticks()).toEqual(['false', 'mixed']);
  await user.click(await row('crown'));
  expect(await ticks()).toEqual(['true', 'false']);
});

it('reaches the treatments beyond the first page', async () => {
  await pay({ amount: 87 });
  for (let index = 0; index < 80; index++) await treat(`t${index}`, 1);
  const user = await open();
  await waitFor(() => expect(left()).toContain('7'));
  // `t79` was added last and has the lowest date, so it is the last row of the list. Of the
  // credit, 87 - 80 = 7 remains.
  await row('t79');
  onClose.mockClear();
  await user.click(save());
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(await applied()).toHaveLength(80);
});

it('converts credit, also at an old rate, and says so', async () => {
  // At 1.25 dollars per euro, a treatment of 25 USD costs 20 of the 40 EUR.
  const rate = { one_of_currency: 'EUR', equals_x_of_currency: 'USD', buy_rate: 1.25, sell_rate: 1.25 };
  await clinic.db
    .insertInto('currency_rates')
    .values({ id: 'rate', timestamp: '2020-01-01T00:00:00.000Z', ...rate })
    .execute();
  await pay({ amount: 40, currency: 'EUR' });
  await treat('crown', 25);
  await open();
  await waitFor(async () => expect(await textOf('crown')).toMatch(/20.*€.*تُسدَّد بالكامل/));
  screen.getByText(/قد يكون قديمًا/);
});

it('excludes treatments whose currency has no exchange rate', async () => {
  await pay({ amount: 40, currency: 'EUR' });
  await treat('crown', 25);
  const user = await open();
  // No rate is inserted here, so euros can't be turned into dollars and the credit of 40 stays
  // whole.
  expect((await row('crown')).ariaDisabled).toBe('true');
  expect((await row('crown')).ariaChecked).toBe('false');
  expect(left()).toContain('40');
  onClose.mockClear();
  // Saving is still possible, but with no allocations the layer returns a form error before it
  // reaches the database.
  await user.click(save());
  const reason = 'لا توجد معالجات قابلة للتسوية ضمن رصيد المريض الحالي.';
  await screen.findByText(reason);
  expect(onClose).not.toHaveBeenCalled();
});

it('says why another doctor’s treatment gets nothing', async () => {
  // The refusal concerns adding payments to treatments of others. The treatment stays in the list,
  // disabled and with the reason, instead of vanishing.
  clinic.refused.add('non_own_transactions.add');
  await pay({ amount: 40 });
  await treat('crown', 25, { assigned_organization_member_id: 'colleague' });
  await open();
  expect((await row('crown')).ariaDisabled).toBe('true');
  expect(await textOf('crown')).toContain('لا تملك صلاحية تسجيل دفعات على معالجات طبيب آخر');
});

// Each case takes away one of the three things a settlement needs: credit, a debt, or the right to
// read the credit. The layer gives the same message for all three.
it.each([
  ['no credit', 0, 25, undefined],
  ['nothing to pay', 40, 0, undefined],
  ['no right to know the credit', 40, 25, 'non_own_transactions.read'],
])('has nothing to settle with %s', async (_why, credit, owed, refused) => {
  if (refused) clinic.refused.add(refused);
  await pay({ amount: credit });
  await treat('crown', owed);
  await open();
  await screen.findByText('لا يوجد ما يُسوّى');
});

it('reads the credit again, too, after a failure', async () => {
  await pay({ amount: 40 });
  await treat('crown', 25);
  // The view's own SQL is kept so that it can be created again. Dropping a view deletes no rows,
  // so the payment is there once the view is back.
  const { sql } = await clinic.powersync.get<{ sql: string }>(
    "SELECT sql FROM sqlite_master WHERE type = 'view' AND name = 'transactions'",
  );
  // Breaks the reading of credit and of treatments alike, as the query for payable treatments sums
  // `transactions`. The retry must therefore repeat both reads, or the crown would not appear.
  await clinic.powersync.execute('DROP VIEW transactions');
  const user = await open();
  await screen.findByText('تعذّرت قراءة المعالجات');
  await clinic.powersync.execute(sql);
  await user.click(screen.getByRole('button', { name: 'إعادة المحاولة' }));
  await row('crown');
});

it('stays open with the reason when the credit was used elsewhere meanwhile', async () => {
  await pay({ amount: 40 });
  await treat('crown', 25);
  const user = await open();
  await row('crown');
  // Uses up the 40 while the layer is open. The row names another treatment, so the crown is still
  // owed in full and the missing credit is the sole obstacle.
  await pay({ amount: 40, kind: 'patient_credit_applied_to_treatment', treatment_id: 'unknown' });
  onClose.mockClear();
  await user.click(save());
  await screen.findByText('تم استخدام الرصيد على جهاز آخر — الرجاء إعادة المحاولة');
  expect(onClose).not.toHaveBeenCalled();
});

const seen: string[] = [];
/**
 * Moves on to the next patient when the layer closes, but keeps the same layer mounted and open.
 * Its ref and state thus survive the change of patient, which is the situation the test below
 * needs.
 */
function SettlementsInTurn() {
  const [patientProfileId, setPatient] = useState('huda');
  const next = () => {
    // Records the patient for whom the layer was rendered when it closed, before the switch.
    seen.push(patientProfileId);
    setPatient('omar');
  };
  return <CreditSettlementLayer organizationId="clinic" isOpen patientProfileId={patientProfileId} onClose={next} />;
}

it('neither shows nor pays treatments of the previous patient', async () => {
  for (const patient_profile_id of ['huda', 'omar']) {
    await pay({ amount: 40, patient_profile_id });
    await treat(`crown of ${patient_profile_id}`, 25, { patient_profile_id });
  }
  const user = await clinic.show(<SettlementsInTurn />);
  await row('crown of huda');
  await user.click(save());
  await waitFor(() => expect(seen).toEqual(['huda']));
  // Checked at once and without waiting: the old row must be gone as soon as the patient has
  // changed.
  expect(screen.queryByTestId('payable-crown of huda')).toBeNull();
  await row('crown of omar');
  await user.click(save());
  await waitFor(() => expect(seen).toEqual(['huda', 'omar']));
  // One row for each patient shows that the second save did not pay the first patient's treatment
  // again.
  expect((await applied()).map(({ treatment_id }) => treatment_id)).toEqual(['crown of huda', 'crown of omar']);
});
