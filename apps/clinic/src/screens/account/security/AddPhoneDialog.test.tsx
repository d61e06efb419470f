/*
 * Drives the phone dialog through its real fields against a mocked auth client, which logs its
 * calls and can refuse a method by name. A helper enters a new number and its code; the cases then
 * differ in the second factors that the account has. They check when the dialog offers to move a
 * phone factor, and that the former factor goes only after the new one is verified. The log and
 * the refusals are shared, so they are emptied before each case.
 */
import { AuthApiError } from '@supabase/auth-js';
import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import type { SecondFactor } from '#/library/session/usePhoneEnding';
import { AddPhoneDialog } from './AddPhoneDialog';

vi.mock('#/library/user/useReaderGender', () => ({ useReaderGender: () => null }));
/**
 * Hoisted, because the mock factories are moved above ordinary declarations and could not reach a
 * plain constant.
 */
const service = vi.hoisted(() => ({ calls: [] as string[], refused: new Set<string>() }));
vi.mock('#/library/session/supabase', () => {
  /** Notes the call with the factor or number that it is about. */
  const answer = (name: string, data?: object) => async (input: { phone?: string; factorId?: string }) => {
    // The factor's id takes precedence over the number: enrolling logs "enroll +963944222222",
    // verifying the new factor logs "verify new".
    service.calls.push(`${name} ${input.factorId ?? input.phone}`);
    // The error is returned and not thrown, which is how the auth client reports refusals.
    const error = service.refused.has(name) ? new AuthApiError('', 422, 'mfa_verification_failed') : null;
    return { data, error };
  };
  const mfa = {
    enroll: answer('enroll', { id: 'new' }),
    challenge: answer('challenge', { id: 'challenge' }),
    verify: answer('verify'),
    unenroll: answer('unenroll'),
  };
  const auth = { updateUser: answer('updateUser'), verifyOtp: answer('verifyOtp'), mfa };
  return { supabase$: { peek: () => ({ auth }), get: () => ({ auth }) } };
});

const phoneFactor = (id: string, phone_ending: string, status: 'verified' | 'unverified' = 'verified') =>
  ({ id, factor_type: 'phone', phone_ending, status }) as SecondFactor;

beforeEach(() => {
  service.calls = [];
  service.refused.clear();
});
afterEach(cleanup);

/**
 * The current number is given without a plus, as the dialog expects it. By default it ends in 1111
 * and the new one in 2222, so a factor ending in 1111 is the one left behind.
 */
const changeNumber = async (factors: SecondFactor[], present = '963944111111') => {
  const onClose = vi.fn();
  render(
    <LocaleProvider locale="ar-SY">
      <AddPhoneDialog present={present} factors={factors} onClose={onClose} onSuccess={vi.fn()} />
    </LocaleProvider>,
  );
  const user = userEvent.setup();
  await user.type(screen.getByTestId('add-phone-input'), '+963944222222');
  await user.click(screen.getByTestId('send-phone-code'));
  await user.type(await screen.findByTestId('phone-verify-code-input'), '123456');
  await user.click(screen.getByTestId('verify-phone'));
  return { user, onClose };
};

it('sends the codes of the second factor to the new number, and drops the former one only then', async () => {
  const { user, onClose } = await changeNumber([phoneFactor('other', '3333'), phoneFactor('former', '1111')]);
  // The ending is expected in Arabic numerals between directional isolates, which keep the digits
  // in order within right-to-left text.
  expect((await screen.findByTestId('factor-left-behind')).textContent).toContain(
    'رقم ينتهي بـ\u00a0\u2066١١١١\u2069.',
  );
  // Drops the calls made for the sign-in number, so the next comparison covers the move alone.
  service.calls = [];
  await user.click(screen.getByTestId('move-phone-factor'));
  await user.type(await screen.findByTestId('phone-mfa-code-input'), '123456');
  service.refused.add('verify');
  await user.click(screen.getByTestId('activate-phone-mfa'));
  await screen.findByText('الرمز غير صحيح أو انتهت صلاحيته.');
  // The refused code must not have led to an unenroll: the account would be left without its
  // former factor and without a working new one.
  expect(service.calls).toEqual(['enroll +963944222222', 'challenge new', 'verify new']);
  service.refused.clear();
  await user.click(screen.getByTestId('activate-phone-mfa'));
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  // Only the last two calls are compared, so the test leaves open whether a retry asks for another
  // challenge.
  expect(service.calls.slice(-2)).toEqual(['verify new', 'unenroll former']);
});

it('offers it also if the new number ends like the former one', async () => {
  // Both numbers end in 2222, so the ending alone can't show that the factor already belongs to
  // the new number.
  await changeNumber([phoneFactor('former', '2222')], '963933222222');
  await screen.findByTestId('factor-left-behind');
});

it.each([
  ['none is a phone', []],
  ['one is the new number already', [phoneFactor('a', '1111'), phoneFactor('b', '2222')]],
  ['the phone was never activated', [phoneFactor('a', '1111', 'unverified')]],
])('asks nothing about the second factors if %s', async (_, factors) => {
  await changeNumber(factors);
  // Waiting for the end first gives the absence below its meaning; earlier, the offer might just
  // not have appeared yet.
  await screen.findByTestId('dialog-done');
  expect(screen.queryByTestId('factor-left-behind')).toBeNull();
});
