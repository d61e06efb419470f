/*
 * These tests cover two steps behind the lab work form: the question asked before the cost of paid
 * work changes, and the values filled in when a service is chosen. `ask` chains the two functions
 * of `paidCost` as the save hook does, but with fixed sums instead of payments read from a
 * database. No form is rendered, so each table row is just input and expected result.
 */
import { expect, it } from 'vitest';
import type { LabServiceItem } from '../services/labServiceItem';
import { type LabWorkRecord, valuesOfLabService } from './labWorkRecord';
import { currenciesOfCostChange, questionForPaidCost } from './paidCost';

type Cost = { amount: number | string | null; currency: string | null };
const usd = (amount: Cost['amount']) => ({ amount, currency: 'USD' });
const eur = (amount: number) => ({ amount, currency: 'EUR' });

/**
 * A plain writer without locale formatting keeps the expected messages predictable.
 */
const write = ({ amount, currency }: { amount: number; currency: string }) => `${amount} ${currency}`;
/**
 * The question that is asked when the cost changes from `stored` to `entered`. By then, `paid` dollars were paid, and
 * recorded as worth so many `euros`.
 */
const ask = (paid: number, stored: Cost, entered: Cost, euros = 0) => {
  const currencies = currenciesOfCostChange({ stored, entered, defaultCurrency: 'USD' });
  // A currency other than USD gets `euros`, which is 0 by default. A change to EUR without it is
  // therefore the case where the payments' worth in the new currency was not recorded.
  const paidIn = (currency: string) => ({ currency, amount: currency === 'USD' ? paid : euros });
  return (
    currencies &&
    questionForPaidCost(entered.amount, { before: paidIn(currencies.before), after: paidIn(currencies.after) }, write)
  );
};

// The tolerance is 0.01: with 100 paid, a cost of 99.995 leaves an excess of 0.005 and passes,
// while 99.98 leaves 0.02 and asks. An emptied cost counts as 0. A stored cost without a currency
// is taken to be in the entered one, so that row is a lowered amount, not a change of currency.
it.each<[string, number, Cost, Cost, string | undefined]>([
  ['stays', 100, usd(100), usd(100), undefined],
  ['stays, typed as arithmetic', 100, usd(100), usd('50*2'), undefined],
  ['is raised', 100, usd(100), usd(120), undefined],
  ['is lowered to what was paid', 100, usd(120), usd(100), undefined],
  ['is lowered by less than a cent', 100, usd(100), usd(99.995), undefined],
  ['is lowered by more than a cent', 100, usd(100), usd(99.98), 'التكلفة أقل من المدفوع'],
  ['is emptied', 100, usd(100), usd(null), 'التكلفة أقل من المدفوع'],
  ['gets another currency', 100, usd(100), eur(100), 'تغيير عملة عمل مخبري مدفوع'],
  ['gets another currency and amount', 100, usd(100), eur(500), 'تغيير عملة عمل مخبري مدفوع'],
  ['was never paid', 0, usd(100), eur(1), undefined],
  ['had no currency', 100, { amount: 100, currency: null }, usd(80), 'التكلفة أقل من المدفوع'],
])('asks only if the payments would no longer fit a cost that %s', (_what, paid, stored, entered, title) => {
  expect(ask(paid, stored, entered)?.title).toBe(title);
});

const RECORDED = 'سُجِّلت دفعات لهذا العمل المخبري بقيمة 100 USD.';
const CORRECT = 'صحّح الدفعات من صفحة المخبر بعد الحفظ.';

it('says what the lab’s account will count, and by how much that is too much', () => {
  expect(ask(100, usd(100), usd(80))?.message).toBe(
    `${RECORDED} بعد خفض التكلفة إلى 80 USD سيصبح المدفوع أكبر من التكلفة بمقدار 20 USD. ${CORRECT}`,
  );
  const counted = `${RECORDED} بعد تغيير العملة يُحتسب منها في حساب المخبر 92 EUR، كما حُوّلت عند تسجيلها.`;
  expect(ask(100, usd(100), eur(92), 92)?.message).toBe(counted);
  // 92 EUR counted against a cost of 90 is 2 too much, so a sentence is added to the one above,
  // where 92 against 92 left no excess.
  expect(ask(100, usd(100), eur(90), 92)?.message).toBe(
    `${counted} المدفوع أكبر من التكلفة الجديدة بمقدار 2 EUR. ${CORRECT}`,
  );
  expect(ask(100, usd(100), eur(90))?.message).toBe(
    `${RECORDED} لم يُسجَّل ما تساويه بالعملة الجديدة، فلن تُحتسب في حساب المخبر. ${CORRECT}`,
  );
});

/**
 * Both amount and currency differ from the list price of `crown`, so a result shows which of the
 * two was used.
 */
const ordered: LabWorkRecord = {
  lab_work_item_id: 'i1',
  lab_service_id: 'crown',
  cost_amount: 120,
  cost_currency: 'EUR',
};
const crown = { key: 'crown', lab_id: 'noor', lab_service_name: 'تاج', default_amount: 50, default_currency: 'USD' };

// Three teeth at 50 make 150, but without teeth the price is still charged once.
it.each([
  ['for each tooth', {}, { ...crown, unit: 'tooth' }, 3, [150, 'USD']],
  ['for a treatment without teeth', {}, { ...crown, unit: 'tooth' }, 0, [50, 'USD']],
  ['for the whole', {}, { ...crown, unit: null }, 3, [50, 'USD']],
  ['that nobody has set', {}, { ...crown, default_amount: null, default_currency: null }, 3, [0, 'SYP']],
  ['that was agreed on, for what was ordered', ordered, { ...crown, unit: null }, 3, [120, 'EUR']],
  ['of the list, for another service', ordered, { ...crown, key: 'bridge', unit: null }, 3, [50, 'USD']],
])('takes the price %s', (_what, opened, service, toothCount, [cost_amount, cost_currency]) => {
  expect(
    valuesOfLabService(service as unknown as LabServiceItem, { opened, toothCount, defaultCurrency: 'SYP' }),
  ).toEqual({ lab_id: 'noor', name: 'تاج', cost_amount, cost_currency });
});
