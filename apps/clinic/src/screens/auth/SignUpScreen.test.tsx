/*
 * Tests the sign-up screen from form to code, with the auth client replaced by mocks. A shared
 * helper fills in the form and types the code, and each test then confirms it under its own
 * conditions. The cases cover what is written to the account after confirmation and the refusal of
 * a late code.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { cleanup, render, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, expect, it, vi } from 'vitest';
import { LocaleProvider } from '#/library/locale/LocaleProvider';
import { SignUpScreen } from './SignUpScreen';

/**
 * Hoisted together with the mock below, which Vitest moves above the imports.
 */
const auth = vi.hoisted(() => ({ signUp: vi.fn(), verifyOtp: vi.fn(), updateUser: vi.fn() }));
vi.mock('#/library/session/supabase', () => ({ supabase$: { peek: () => ({ auth }) } }));

afterEach(() => {
  // clearAllMocks forgets recorded calls, so counts start at zero in each test.
  cleanup();
  vi.clearAllMocks();
});

const NOW = '2026-01-01T08:00:00.000Z';

const signUp = async () => {
  auth.signUp.mockResolvedValue({ error: null });
  render(
    <LocaleProvider locale="ar-SY">
      <SignUpScreen />
    </LocaleProvider>,
  );
  await userEvent.type(screen.getByTestId('email-or-phone-input'), 'rana@clinic.test');
  await userEvent.type(screen.getByTestId('new-password-input'), 'first-password');
  await userEvent.type(screen.getByTestId('confirm-password-input'), 'first-password');
  await userEvent.click(screen.getByTestId('sign-up-button'));
  // The code field appears only after signUp has resolved, hence findBy, which waits.
  await userEvent.type(await screen.findByTestId('otp-input'), '123456');
};

const TERMS = { terms_accepted_at: expect.any(String) };

// Each row holds a title, the creation time, the metadata, the identities and the expected
// updateUser calls in order: consent first, then password.
it.each([
  [
    'gives a new account the password and the consent that the server has left out',
    NOW,
    {},
    [],
    [[{ data: TERMS }], [{ password: 'first-password' }]],
  ],
  ['leaves the password that a new account has', NOW, TERMS, [{ provider: 'email' }], []],
  ['gives none to an account that was there before: its other devices would be signed out', '2025-01-01', {}, [], []],
])('%s', async (_what, created_at, user_metadata, identities, updates) => {
  // The client reckons `expires_at` by the device's clock, which may be wrong.
  const access_token = `x.${btoa(JSON.stringify({ iat: Date.parse(NOW) / 1000 }))}.x`;
  // The expiry is 120 seconds ahead of what iat plus 3600 gives. Taking expires_at minus
  // expires_in as the issue time would make the new account look 120 seconds old, past the
  // 60-second limit.
  const session = { access_token, expires_at: Date.parse(NOW) / 1000 + 3600 + 120, expires_in: 3600 };
  const user = { created_at, identities, user_metadata };
  auth.verifyOtp.mockResolvedValue({ data: { user, session }, error: null });
  await signUp();
  await userEvent.click(screen.getByTestId('verify-otp-button'));
  await waitFor(() => expect(auth.verifyOtp).toHaveBeenCalled());
  await waitFor(() => expect(auth.updateUser.mock.calls).toEqual(updates));
});

it('takes no code on a page that asked for one long ago: it would come from a stranger’s sign-up', async () => {
  await signUp();
  // Set after the code was asked for, so that the screen sees 26 minutes between request and
  // confirmation.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 26 * MINUTE_MS);
  await userEvent.click(screen.getByTestId('verify-otp-button'));
  await screen.findByText('مضى وقت طويل على طلب الرمز. يرجى الرجوع وطلب رمز جديد.');
  expect(auth.verifyOtp).not.toHaveBeenCalled();
  // Puts the real clock back; clearing alone would keep the spy in place.
  vi.restoreAllMocks();
});
