import type { Account } from './accounts.ts';

/** The account in the form of the hosted service. */
export const userOf = (account: Account) => {
  const provider = account.email ? 'email' : 'phone';
  const identity = {
    identity_id: account.id,
    id: account.id,
    user_id: account.id,
    provider: 'email',
    identity_data: { sub: account.id, email: account.email },
    created_at: account.created_at,
    updated_at: account.updated_at,
  };
  return {
    id: account.id,
    aud: 'authenticated',
    role: 'authenticated',
    email: account.email ?? '',
    phone: account.phone ?? '',
    email_confirmed_at: account.email_confirmed_at ?? undefined,
    phone_confirmed_at: account.phone_confirmed_at ?? undefined,
    confirmed_at: account.email_confirmed_at ?? account.phone_confirmed_at ?? undefined,
    created_at: account.created_at,
    updated_at: account.updated_at,
    app_metadata: { provider, providers: [provider] },
    user_metadata: {},
    // The application asks for the current password wherever it sees this identity.
    identities: account.email && account.password_hash ? [identity] : [],
    is_anonymous: false,
  };
};

export type User = ReturnType<typeof userOf>;
