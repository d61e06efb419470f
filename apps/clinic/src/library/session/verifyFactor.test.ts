/*
 * Runs `verifyFactor` against a fake service and checks which error it returns and which
 * challenges it tried, in order.
 */
import { AuthApiError } from '@supabase/auth-js';
import { expect, it, vi } from 'vitest';
import { verifyFactor } from './verifyFactor';

const mfa = vi.hoisted(() => ({
  challenge: vi.fn(async () => ({ data: { id: 'new' }, error: null })),
  verify: vi.fn(async (_answer: { challengeId: string }): Promise<{ error: unknown }> => ({ error: null })),
}));
vi.mock('./supabase', () => ({ supabase$: { peek: () => ({ auth: { mfa } }) } }));

const late = new AuthApiError('late', 422, 'mfa_challenge_expired');
const wrong = new AuthApiError('wrong', 422, 'mfa_verification_failed');

// Each row holds the challenge at hand, the answers to successive `verify` calls, the challenges
// tried and the result. In the third, 'old' has expired, so the code is tried again with 'new' and
// accepted.
it.each([
  ['a challenge that holds', 'old', [null], ['old'], null],
  ['a wrong code', 'old', [wrong], ['old'], wrong],
  ['a challenge that is over', 'old', [late, null], ['old', 'new'], null],
  ['no challenge', undefined, [wrong], ['new'], wrong],
])('answers %s', async (_, challengeId, refusals, asked, result) => {
  // The rows share this mock, so the calls of the previous one must go.
  mfa.verify.mockClear();
  for (const error of refusals) mfa.verify.mockResolvedValueOnce({ error });
  expect(await verifyFactor({ factorId: 'f', code: '123456', challengeId })).toBe(result);
  expect(mfa.verify.mock.calls.map(([answer]) => answer.challengeId)).toEqual(asked);
});
