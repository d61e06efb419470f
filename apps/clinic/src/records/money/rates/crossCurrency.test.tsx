/*
 * Renders the two components that explain a cross-currency rate and compares their Arabic text
 * with patterns. Each rate state is passed in directly, so no database or hook takes part.
 * Currency signs are matched loosely as \S+, while numbers and their order are exact.
 */
import { cleanup, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, it } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { CrossCurrencyHelper } from './CrossCurrencyHelper';
import { CrossCurrencyRateLine } from './CrossCurrencyRateLine';
import { type CurrencyRateState, IDLE_RATE, LOADING_RATE, MISSING_RATE } from './currencyRateState';

afterEach(cleanup);

/** The text without invisible direction marks. */
const textOf = (content: ReactNode) =>
  (render(<LocaleProvider locale="ar-SY-u-nu-latn">{content}</LocaleProvider>).container.textContent ?? '')
    .replace(/[\u200e\u200f\u2066-\u2069]/g, '')
    .replace(/\s/g, ' ');

/**
 * Equal buy and sell rates make the expected number independent of which of them is shown.
 */
const at = (buy_rate: number) => ({ buy_rate, sell_rate: buy_rate, timestamp: new Date('2026-03-01T12:00:00.000Z') });
const pair = { fromCurrency: 'USD', toCurrency: 'EUR' };

// A rate of 0.25 is shown the other way round, as 4 = 1, because 1 / 0.25 = 4; a rate of 4 stays 1
// = 4. Without a rate, [^=]* makes sure that no equation appears.
it.each<[CurrencyRateState, RegExp]>([
  [{ status: 'ok', rate: at(0.25) }, /^أُنشئَت هذه المعالجة بعملة مختلفة، سيتمّ .* سعر التحويل: 4 \S+ = 1 \S+$/],
  [{ status: 'ok', rate: at(4) }, /: 1 \S+ = 4 \S+$/],
  [{ status: 'stale', rate: at(4) }, /قديمًا: 1 \S+ = 4 \S+\(آخر تحديث: 1 آذار( 2026)?\)\. ننصح/],
  [MISSING_RATE, /^أُنشئَت هذه المعالجة بعملة مختلفة، إلّا أنّنا لم نجد [^=]*$/],
])('says at which rate a payment counts: %j', (state, expected) => {
  expect(textOf(<CrossCurrencyHelper state={state} {...pair} />)).toMatch(expected);
});

it('has one line for a good rate, and the whole sentence for one that may be wrong', () => {
  expect(textOf(<CrossCurrencyRateLine state={{ status: 'ok', rate: at(4) }} {...pair} />)).toMatch(
    /^سعر التحويل: 1 \S+ = 4 \S+$/,
  );
  expect(textOf(<CrossCurrencyRateLine state={{ status: 'stale', rate: at(4) }} {...pair} />)).toContain(
    'قد يكون قديمًا',
  );
});

it('shows the whole text for a transfer, and no second full stop after a currency that ends with one', () => {
  const dirhams = { state: { status: 'ok', rate: at(4) } as const, fromCurrency: 'USD', toCurrency: 'AED' };
  // The sign of AED itself ends with a full stop, so the pattern allows just that one before the
  // next sentence.
  expect(textOf(<CrossCurrencyRateLine {...dirhams} variant="walletTransfer" />)).toMatch(
    /^المحفظتان .* = 4 د\.إ\. يمكنك تعديله/,
  );
});

// The two missing rates would give an error message for a real pair, but USD into USD, or into no
// currency, is no conversion.
it.each([
  [IDLE_RATE, 'EUR'],
  [LOADING_RATE, 'EUR'],
  [MISSING_RATE, 'USD'],
  [MISSING_RATE, null],
])('shows nothing without a conversion, or while the rate is unknown: %j into %s', (state, toCurrency) => {
  const message = { state, fromCurrency: 'USD', toCurrency };
  expect(textOf(<CrossCurrencyHelper {...message} />) + textOf(<CrossCurrencyRateLine {...message} />)).toBe('');
});
