/*
 * Checks which fields of a payment are refused and how much of it becomes credit. `values`
 * supplies a payment of 5 USD with nothing distributed, and `paying` lays shares over it. The
 * cases compare the names of the refused fields, not their messages.
 */
import { expect, it } from 'vitest';
import { creditDepositOf, NO_PAYABLES, type QuickPaymentValues, validateQuickPayment } from './quickPaymentForm';

const values = (given: Partial<QuickPaymentValues>): QuickPaymentValues => ({
  patient_profile_id: 'huda',
  organizationId: 'clinic',
  amount: 5,
  currency: 'USD',
  treatments: NO_PAYABLES,
  treatmentAmountsById: [],
  ...given,
});
const paying = (...amounts: number[]) => ({
  treatmentAmountsById: amounts.map((amount, index) => ({ id: `${index}`, amount, currency: 'USD' })),
});

// 4.9999995 passes because the sum of the shares is rounded to cents, here to 5, before it is
// compared; 4.99 stays a cent short and is refused.
it.each<[string, Partial<QuickPaymentValues>, string[]]>([
  ['all is distributed', paying(3, 2), []],
  ['all but a rounding error is distributed', paying(4.9999995), []],
  ['not all is distributed', paying(4.99), ['amount']],
  ['the rest becomes credit', { ...paying(4.99), addExcessToBalance: true }, []],
  ['all becomes credit', { addExcessToBalance: true }, []],
  ['nothing is chosen', {}, ['treatmentAmountsById', 'amount']],
  ['the distribution is not final', { isSharingOut: true }, []],
  ['nothing entered', { amount: '', ...paying(5) }, ['amount']],
  ['no number', { amount: '5+', ...paying(5) }, ['amount']],
  ['less than a cent', { amount: 0.004, ...paying(5) }, ['amount']],
  ['no patient', { patient_profile_id: '', ...paying(5) }, ['patient_profile_id']],
])('validates a payment: %s', (_case, given, fields) => {
  expect(Object.keys(validateQuickPayment(values(given))).sort()).toEqual([...fields].sort());
});

it('makes credit of the rest only when it was asked to', () => {
  const rest = paying(4.9);
  // In floating point, 5 - 4.9 isn't exactly 0.1, so this equality holds only because the excess
  // is rounded to cents.
  expect(creditDepositOf(values({ ...rest, addExcessToBalance: true }))).toEqual({ amount: 0.1, currency: 'USD' });
  expect(creditDepositOf(values(rest))).toBeNull();
  expect(creditDepositOf(values({ ...paying(4.9999995), addExcessToBalance: true }))).toBeNull();
});
