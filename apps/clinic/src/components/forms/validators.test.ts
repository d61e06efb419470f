/*
 * Pins down what callers of the validators rely on: the order in which composed ones run and stop,
 * how an amount and its currency require each other, and which texts are taken as a way to sign
 * in.
 */
import { expect, it, vi } from 'vitest';
import {
  amountPairingError,
  composeValidators,
  composeValidatorsSync,
  currencyPairingError,
  REQUIRED_ERROR,
  required,
  validateEmailOrMobilePhone,
} from './validators';

it('calls validators in order until one returns something', async () => {
  const second = vi.fn(() => 'second');
  expect(await composeValidators(required, second)('')).toBe(REQUIRED_ERROR);
  expect(second).not.toHaveBeenCalled();
  // Validators left undefined are skipped, but a null answer counts: it ends the chain before
  // `second` is called.
  expect(await composeValidators(undefined, () => null, second)('x')).toBeNull();
  expect(composeValidatorsSync(undefined, second)('x')).toBe('second');
  expect(composeValidatorsSync()('x')).toBeUndefined();
});

it('requires a currency with every amount, 0 included, and an amount with a currency where both are optional', () => {
  expect(currencyPairingError(0, '')).toBe('اختر العملة');
  expect(currencyPairingError('', '')).toBeUndefined();
  expect(amountPairingError('', 'USD', true)).toBe('أدخل المبلغ أو اترك الحقلين فارغين');
  expect(amountPairingError('', 'USD', false)).toBeUndefined();
});

// Arabic digits, 00 instead of + and invisible direction marks before the + are all taken. The
// last number has its country code and is refused all the same.
it.each([
  ['rana@clinic.sy', {}, true],
  ['rana@clinic', {}, false],
  ['٠٩٤٤١٢٣٤٥٦', {}, true],
  ['0944123456', { requireCountryCode: true }, false],
  ['+963944123456', { requireCountryCode: true }, true],
  ['٠٠٩٦٣ ٩٤٤ ١٢٣ ٤٥٦', { requireCountryCode: true }, true],
  ['\u2066+963944123456\u2069', { requireCountryCode: true }, true],
  ['+963112234567', {}, false],
])('accepts %s for signing in (%j): %s', (text, options, isTaken) => {
  expect(validateEmailOrMobilePhone(text, options) === undefined).toBe(isTaken);
});
