/*
 * Runs the rate hooks in a test clinic under a controlled date and records every distinct answer
 * they give. Probe calls the hook and collects its answers, follow mounts it and returns the
 * growing list, and say shortens a state to text such as "ok 0.9". Comparing by identity also
 * shows whether a hook returns a new object although nothing changed.
 */
import { act, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { today$ } from '#/library/locale/deviceLocale';
import { openTestClinic } from '#test/openTestClinic';
import type { CurrencyRateState } from './currencyRateState';
import { useClosestCurrencyRate } from './useClosestCurrencyRate';
import { useClosestCurrencyRates } from './useClosestCurrencyRates';
import { useCurrencyRateMatrix } from './useCurrencyRateMatrix';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const setNow = (now: string) => vi.setSystemTime(new Date(now));
beforeEach(async () => {
  // Only Date is replaced. Real timers keep running, so that waitFor can still poll.
  vi.useFakeTimers({ toFake: ['Date'] });
  setNow('2026-03-01T09:00:00.000Z');
  clinic = await openTestClinic();
});
afterEach(async () => {
  await clinic.close();
  vi.useRealTimers();
});

/**
 * Counts on across tests, so no two rows share an id.
 */
let ids = 0;
const addRate = async (one: string, other: string, rate: number, timestamp: string) => {
  const row = { one_of_currency: one, equals_x_of_currency: other, buy_rate: rate, sell_rate: rate, timestamp };
  await clinic.db
    .insertInto('currency_rates')
    .values({ id: String(ids++), ...row } as never)
    .execute();
};

const say = (state: CurrencyRateState | undefined) =>
  state && 'rate' in state ? `${state.status} ${state.rate.buy_rate}` : state?.status;

type ProbeProps<Answer> = { useAnswer: () => Answer; answers: Answer[] };
function Probe<Answer>({ useAnswer, answers }: ProbeProps<Answer>) {
  const answer = useAnswer();
  if (!Object.is(answers.at(-1), answer)) answers.push(answer);
  return null;
}

/** All answers that a hook gives while it is mounted. The same object again is no new answer. */
const follow = async <Answer,>(useAnswer: () => Answer) => {
  // Later renders push into this same array, so a test can read new answers after follow has
  // returned.
  const answers: Answer[] = [];
  await clinic.show(<Probe useAnswer={useAnswer} answers={answers} />);
  return answers;
};

const PLACE = { organizationId: 'clinic', paidAt: null };

it('converts at the rate of today on a computer that is never switched off', async () => {
  await addRate('USD', 'EUR', 0.9, '2026-02-28T00:00:00.000Z');
  const states = await follow(() => useClosestCurrencyRate({ ...PLACE, fromCurrency: 'USD', toCurrency: 'EUR' }));
  await waitFor(() => expect(say(states.at(-1))).toBe('ok 0.9'));
  const known = states.length;

  setNow('2026-03-05T09:00:00.000Z');
  await clinic.sync();
  act(() => today$.set('2026-03-05'));
  // The rate is now five days old and still good, so the new day must not produce a new state
  // object.
  expect(states).toHaveLength(known);

  // This rate is later than the time of mounting, so it is found only if the query takes the
  // current time anew when it runs.
  await addRate('USD', 'EUR', 0.8, '2026-03-04T00:00:00.000Z');
  await clinic.sync();
  await waitFor(() => expect(say(states.at(-1))).toBe('ok 0.8'));

  setNow('2026-03-15T09:00:00.000Z');
  act(() => today$.set('2026-03-15'));
  // No row has changed, but the rate of March 4 is now over eleven days old. The new day alone
  // must make it stale.
  expect(say(states.at(-1))).toBe('stale 0.8');
});

// The clock stands at March 1 throughout, so only the payment's time can make the rate stale. Ten
// days exactly are still good, and a payment before the rate finds none.
it.each([
  ['2026-03-11T00:00:00.000Z', 'ok 0.8'],
  ['2026-03-11T00:00:00.001Z', 'stale 0.8'],
  ['2026-02-28T23:59:59Z', 'missing'],
])('judges a rate by the day of the payment: %s', async (paidAt, expected) => {
  await addRate('USD', 'EUR', 0.8, '2026-03-01T00:00:00.000Z');
  const pair = { fromCurrency: 'USD', toCurrency: 'EUR' };
  const states = await follow(() => useClosestCurrencyRate({ ...PLACE, ...pair, paidAt }));
  await waitFor(() => expect(say(states.at(-1))).toBe(expected));
});

it('finds the rates from one currency into several', async () => {
  await addRate('EUR', 'USD', 1.25, '2026-03-01T00:00:00.000Z');
  await addRate('USD', 'AED', 0, '2026-03-01T00:00:00.000Z');
  const toCurrencies = ['USD', 'EUR', 'AED'];
  const answers = await follow(() =>
    useClosestCurrencyRates({ ...PLACE, fromCurrency: 'USD', toCurrencies: [...toCurrencies] }),
  );
  const texts = (answer = answers.at(-1)) => toCurrencies.map((code) => say(answer?.[code]));
  // USD into itself is known at once, before any rows arrive. Later, EUR gives 1 / 1.25 = 0.8, and
  // the rate of 0 for AED counts as missing.
  expect(texts(answers[0])).toEqual(['ok 1', 'loading', 'loading']);
  await waitFor(() => expect(texts()).toEqual(['ok 1', 'ok 0.8', 'missing']));

  const [idle] = await follow(() => useClosestCurrencyRates({ ...PLACE, fromCurrency: null, toCurrencies }));
  expect(texts(idle)).toEqual(['idle', 'idle', 'idle']);
});

it('finds the rates between all currencies, also by rates of the old Syrian pound', async () => {
  await addRate('USD', 'SYP', 13_000, '2026-02-28T00:00:00.000Z');
  await addRate('EUR', 'USD', 1.25, '2026-02-01T00:00:00.000Z');
  const answers = await follow(() => useCurrencyRateMatrix('clinic', ['EUR', 'SYP_adjusted2026', 'USD']));
  const between = (from: string, to: string) => say(answers.at(-1)?.(from, to));
  // 13000 old pounds are 130 new ones.
  await waitFor(() => expect(between('USD', 'SYP_adjusted2026')).toBe('ok 130'));
  expect(between('USD', 'EUR')).toBe('stale 0.8');
  // Both currencies have a rate with USD, but the lookup does not chain them through it.
  expect(between('EUR', 'SYP_adjusted2026')).toBe('missing');
  expect(between('SYP', 'SYP_adjusted2026')).toBe('idle');
});

it('needs no rates between the two Syrian pounds', async () => {
  const states = await follow(() =>
    useClosestCurrencyRate({ ...PLACE, fromCurrency: 'SYP_adjusted2026', toCurrency: 'SYP' }),
  );
  // The single answer shows that there is no loading state first.
  expect(states.map(say)).toEqual(['ok 100']);
});
