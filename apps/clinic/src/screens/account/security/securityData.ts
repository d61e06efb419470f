import { DAY_MS } from '@quorvelane/domain/durations';
import type { Factor, UserIdentity } from '@supabase/auth-js';
import { useQuery } from '@tanstack/react-query';
import { createLogger } from '#/library/logging/createLogger';
import { listPasskeys, type Passkey } from '#/library/session/passkeys/passkeyClient';
import { renewOutdatedSession } from '#/library/session/renewOutdatedSession';
import { supabase$ } from '#/library/session/supabase';
import type { SecondFactor } from '#/library/session/usePhoneEnding';
import { useUser } from '#/library/user/userContext';

const PENDING_FACTOR_LIFETIME_MS = DAY_MS;

const logger = createLogger('SecuritySettings');

export type SecuritySettingsData = {
  email: string;
  /** The new address, while a change still waits for its confirmation. */
  newEmail: string;
  phone: string;
  identities: UserIdentity[];
  factors: SecondFactor[];
  passkeys: Passkey[];
  /** Whether there is a password, which then must be entered to change it. */
  hasPassword: boolean;
};

const load = async (): Promise<SecuritySettingsData> => {
  const { auth } = supabase$.peek();
  const { data, error } = await auth.getUser();
  if (error || !data.user) throw error ?? new Error('Failed to fetch user');
  void renewOutdatedSession(data.user);
  const factors = await auth.mfa.listFactors();
  if (factors.error) logger.error('Error fetching MFA factors:', factors.error);
  const { email = '', new_email = '', phone = '', identities = [] } = data.user;
  return {
    email,
    newEmail: new_email,
    phone,
    identities,
    factors: factors.data?.all ?? [],
    passkeys: await listPasskeys(),
    hasPassword: identities.some(({ provider }) => provider === 'email'),
  };
};

/** The account's ways to sign in, read from the server. */
export const useSecurityData = () => {
  const { userId } = useUser();
  return useQuery({
    queryKey: ['security', userId],
    queryFn: load,
    staleTime: 0,
    retry: 1,
    // Without a network the query fails at once, so that the page says so instead of waiting.
    networkMode: 'always',
    refetchOnReconnect: true,
  });
};

/** Whether a factor can no longer be activated: that is possible for a day after it was added. */
export const isExpired = ({ status, created_at }: Pick<Factor, 'status' | 'created_at'>, now = Date.now()) =>
  status === 'unverified' && now - Date.parse(created_at) >= PENDING_FACTOR_LIFETIME_MS;
