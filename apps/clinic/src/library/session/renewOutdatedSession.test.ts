/*
 * Offers changed versions of an account to `renewOutdatedSession` and counts the renewals that
 * follow. The sign-in client is replaced by a single mock function, so no request is sent.
 */
import type { Factor, User } from '@supabase/auth-js';
import { afterEach, expect, it, vi } from 'vitest';
import { renewOutdatedSession } from './renewOutdatedSession';
import { type AuthSession, session$ } from './state';
import { makeSession } from './testSession';

/**
 * The factory below is moved above the imports; `vi.hoisted` moves this function along, so that it
 * exists by then.
 */
const refreshSession = vi.hoisted(() => vi.fn());
vi.mock('./supabase', () => ({ supabase$: { peek: () => ({ auth: { refreshSession } }) } }));

afterEach(() => session$.set(null));

const factor = (id: string, status: Factor['status']) => ({ id, factor_type: 'totp', status }) as Factor;
const held = { id: 'rana', email: 'old@clinic.test', phone: '', factors: [factor('a', 'verified')] } as unknown as User;

// The number is that of the expected renewals. The unverified factor causes none, because only the
// ids of verified ones are compared.
it.each<[string, Partial<User>, number]>([
  ['is as it was', {}, 0],
  ['has begun to add a factor', { factors: [factor('a', 'verified'), factor('b', 'unverified')] }, 0],
  ['has another address', { email: 'new@clinic.test' }, 1],
  ['has another number', { phone: '963944123456' }, 1],
  ['has no factor any more', { factors: [] }, 1],
])('renews a session only if it is outdated: the account %s', async (_, change, renewals) => {
  // All cases share the mock, so their calls would add up.
  refreshSession.mockClear();
  session$.set({ ...makeSession('rana'), user: held } as AuthSession);
  await renewOutdatedSession({ ...held, ...change });
  expect(refreshSession).toHaveBeenCalledTimes(renewals);
});
