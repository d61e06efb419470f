/*
 * Combines an account row with what four other modules hold under the same account id (linked
 * identities, second factors, an email change, notes) into one user object. The readers are
 * obtained once, when the function for a store is made, and are asked again at each call. The
 * identities are put together first, because the list of providers in the result is derived from
 * them.
 */
import { perStore } from '../store/perStore.ts';
import { stableId } from '../store/stableId.ts';
import type { Account } from './accounts.ts';
import { emailChangesOf } from './emailChanges.ts';
import { identitiesOf } from './identities.ts';
import { factorsOf, phoneEndingOf } from './secondFactors/factors.ts';
import { userMetadataOf } from './userMetadata.ts';

/** Accounts whose current password is asked for before it can be changed. */
export const hasOwnPassword = ({ email, password_hash }: Account): boolean => Boolean(email && password_hash);

/** The account in the form of the hosted service. */
export const userOf = perStore((store) => {
  const identities = identitiesOf(store);
  const factors = factorsOf(store);
  const emailChanges = emailChangesOf(store);
  const metadata = userMetadataOf(store);

  return (account: Account) => {
    const { id, email, phone, created_at, updated_at } = account;
    // These two identities have no row of their own, so their times are borrowed from the account:
    // `last_sign_in_at` repeats the creation time and says nothing about the latest sign-in.
    const ownIdentity = (provider: 'email' | 'phone') => ({
      // Another number is another identity: a page that still shows the former one must not unlink it.
      identity_id: stableId('identity', id, provider, account[provider] ?? ''),
      id,
      user_id: id,
      provider: provider as string,
      identity_data: { sub: id, [provider]: account[provider] } as Record<string, unknown>,
      created_at,
      last_sign_in_at: created_at,
      updated_at,
    });
    // An email without a password yields no email identity, yet `app_metadata.provider` below
    // still says 'email'. With such an email, a phone and one Google identity, `providers` is
    // ['phone', 'google'].
    const userIdentities = [
      // The application asks for the current password wherever it sees this identity.
      ...(hasOwnPassword(account) ? [ownIdentity('email')] : []),
      ...(phone ? [ownIdentity('phone')] : []),
      ...identities.list(id).map((identity) => ({
        identity_id: identity.id,
        id: identity.subject,
        user_id: id,
        provider: identity.provider as string,
        identity_data: { sub: identity.subject, email: identity.email, full_name: identity.name } as Record<
          string,
          unknown
        >,
        created_at: identity.created_at,
        last_sign_in_at: identity.last_sign_in_at,
        updated_at: identity.last_sign_in_at,
      })),
    ];
    // Absent values leave in two forms: `email` and `phone` as empty strings, the confirmation
    // times and factor names as undefined, which JSON drops. `confirmed_at` prefers the email's
    // time, even if the phone was confirmed earlier.
    return {
      id,
      aud: 'authenticated',
      role: 'authenticated',
      email: email ?? '',
      new_email: emailChanges.find(id)?.email,
      phone: phone ?? '',
      email_confirmed_at: account.email_confirmed_at ?? undefined,
      phone_confirmed_at: account.phone_confirmed_at ?? undefined,
      confirmed_at: account.email_confirmed_at ?? account.phone_confirmed_at ?? undefined,
      created_at,
      updated_at,
      app_metadata: { provider: email ? 'email' : 'phone', providers: userIdentities.map(({ provider }) => provider) },
      user_metadata: metadata.read(id),
      identities: userIdentities,
      factors: factors.list(id).map((factor) => ({
        id: factor.id,
        factor_type: factor.type,
        friendly_name: factor.friendly_name ?? undefined,
        phone_ending: phoneEndingOf(factor),
        status: factor.status,
        created_at: factor.created_at,
        updated_at: factor.updated_at,
      })),
      is_anonymous: false,
    };
  };
});

/**
 * The inner ReturnType is the function made for a store, the outer one the object it returns, so
 * the type follows the literal above.
 */
export type User = ReturnType<ReturnType<typeof userOf>>;
