/*
 * Checks that only an `otp_expired` refusal for a contact that the account already has counts as a
 * repeated confirmation.
 */
import { AuthApiError } from '@supabase/auth-js';
import { expect, it, vi } from 'vitest';
import { isConfirmedAlready } from './isConfirmedAlready';

/**
 * Hoisted because `vi.mock` moves above the other statements. The phone lacks the plus that the
 * contacts below have.
 */
const user = vi.hoisted(() => ({ email: 'rana@clinic.test', phone: '963944123456' }));
vi.mock('#/library/session/supabase', () => ({
  supabase$: { peek: () => ({ auth: { getUser: async () => ({ data: { user }, error: null }) } }) },
}));

it.each([
  ['otp_expired', { phone: '+963944123456' }, true],
  ['otp_expired', { email: 'rana@clinic.test' }, true],
  ['otp_expired', { phone: '+963944999999' }, false],
  ['otp_expired', { email: 'new@clinic.test' }, false],
  ['over_request_rate_limit', { phone: '+963944123456' }, false],
])('%s for %j is the repetition of a confirmation: %s', async (code, contact, isRepeated) => {
  const refusal = new AuthApiError('refused', 403, code);
  expect(await isConfirmedAlready(refusal, contact as { phone: string })).toBe(isRepeated);
});
