import { randomUUID } from 'node:crypto';
import { foldEmail } from '@quorvelane/domain/foldEmail';
import type { Rows } from '../store/rows.ts';
import type { Store } from '../store/store.ts';
import { AuthError } from './AuthError.ts';
import { challengesOf } from './challenges.ts';
import { type Contact, foldPhone } from './contacts.ts';
import { accountDeletionsOf } from './deletion/accountDeletions.ts';
import { oneTimeCodesOf } from './oneTimeCodes.ts';
import { passkeysOf } from './passkeys/passkeys.ts';
import { hashPassword, passwordMatches } from './passwords.ts';
import { makeSessions } from './sessions.ts';
import { type UserMetadata, userMetadataOf } from './userMetadata.ts';
import { userOf } from './userOf.ts';

export type { Session, SessionAnswer } from './sessions.ts';

export type Account = {
  id: string;
  email: string | null;
  /** Null until the person has proved that they read mail sent there: no rights may depend on the address before. */
  email_confirmed_at: string | null;
  /** Digits only, with the country code. */
  phone: string | null;
  phone_confirmed_at: string | null;
  password_hash: string | null;
  created_at: string;
  updated_at: string;
};

export type NewAccount = { email?: string; phone?: string; password?: string; confirmed: boolean };

/** How and where a person made their own account. */
export type SignUp = {
  passwordHash?: string;
  address?: string;
  browser?: string;
  metadata?: UserMetadata;
  /** Several devices asked for codes to the same contact. */
  isContested?: boolean;
};

export type Accounts = ReturnType<typeof makeAccounts>;

export const makeAccounts = ({ store, rows, origin }: { store: Store; rows: Rows; origin: () => string }) => {
  const { sqlite } = store;
  sqlite.exec(`
    create table if not exists accounts (
      id text primary key,
      email text unique,
      email_confirmed_at text,
      phone text unique,
      phone_confirmed_at text,
      password_hash text,
      created_at text not null,
      updated_at text not null
    ) strict;
    create index if not exists accounts_by_age on accounts (created_at);
    create table if not exists sign_ups (
      account_id text primary key,
      email text,
      phone text,
      address text,
      browser text,
      created_at text not null
    ) strict;
  `);
  const byId = sqlite.prepare<[string], Account>('select * from accounts where id = ?');
  const byEmail = sqlite.prepare<[string], Account>('select * from accounts where email = ?');
  const byPhone = sqlite.prepare<[string], Account>('select * from accounts where phone = ?');
  const insert = sqlite.prepare<Account>(`
    insert into accounts values (
      @id, @email, @email_confirmed_at, @phone, @phone_confirmed_at, @password_hash, @created_at, @updated_at
    )
  `);
  const insertSignUp = sqlite.prepare('insert into sign_ups values (?, ?, ?, ?, ?, ?)');
  const updateContacts = sqlite.prepare<Account>(`
    update accounts set email = @email, email_confirmed_at = @email_confirmed_at, phone = @phone,
      phone_confirmed_at = @phone_confirmed_at, updated_at = @updated_at
    where id = @id
  `);
  // All that the sign-in service keeps of an account goes with it.
  const removeAccount = sqlite.prepare('delete from accounts where id = ?');
  const removeSignUp = sqlite.prepare('delete from sign_ups where account_id = ?');
  const updatePassword = sqlite.prepare('update accounts set password_hash = ?, updated_at = ? where id = ?');

  const findAccount = (by: { id: string } | { email: string } | { phone: string }): Account | undefined => {
    if ('id' in by) return byId.get(by.id);
    if ('email' in by) return byEmail.get(foldEmail(by.email));
    return byPhone.get(foldPhone(by.phone));
  };

  const requireAccount = (id: string): Account => {
    const account = byId.get(id);
    if (!account) throw new AuthError(403, 'user_not_found', 'User from sub claim in JWT does not exist');
    return account;
  };

  // Creates their tables now: a table that is created within a transaction disappears when that is rolled back.
  for (const prepare of [oneTimeCodesOf, challengesOf, passkeysOf, accountDeletionsOf]) prepare(store);
  const describe = userOf(store);
  const sessions = makeSessions({ store, rows, origin, findAccount, describe });

  return {
    ...sessions,
    findAccount,
    requireAccount,
    describe,

    /** Makes a contact the account's own: its owner has just proved that they read what is sent there. */
    setContact: (id: string, contact: Contact): Account =>
      store.transaction(() => {
        const account = requireAccount(id);
        const [kind, other] =
          'email' in contact
            ? (['email', byEmail.get(contact.email)] as const)
            : (['phone', byPhone.get(contact.phone)] as const);
        if (other && other.id !== id) {
          throw new AuthError(422, `${kind}_exists`, `A user with this ${kind} has already been registered`);
        }
        if (other && account[`${kind}_confirmed_at`]) return account;
        const now = new Date().toISOString();
        const changed = { ...account, ...contact, [`${kind}_confirmed_at`]: now, updated_at: now };
        updateContacts.run(changed);
        return changed;
      }),

    removePhone: (id: string): void => {
      const updated_at = new Date().toISOString();
      store.transaction(() =>
        updateContacts.run({ ...requireAccount(id), phone: null, phone_confirmed_at: null, updated_at }),
      );
    },

    removeAccount: (id: string): void => {
      store.transaction(() => {
        sessions.endSessions(id);
        removeSignUp.run(id);
        removeAccount.run(id);
      });
    },

    /** The one way an account comes into being. `signUp` is given when the person makes it themselves. */
    createAccount: async (details: NewAccount, signUp?: SignUp): Promise<Account> => {
      const now = new Date().toISOString();
      const email = details.email ? foldEmail(details.email) : null;
      const phone = details.phone ? foldPhone(details.phone) : null;
      const account: Account = {
        id: randomUUID(),
        email,
        email_confirmed_at: email && details.confirmed ? now : null,
        phone,
        phone_confirmed_at: phone && details.confirmed ? now : null,
        password_hash:
          details.password === undefined ? (signUp?.passwordHash ?? null) : await hashPassword(details.password),
        created_at: now,
        updated_at: now,
      };
      store.transaction(() => {
        if ((email && byEmail.get(email)) || (phone && byPhone.get(phone))) {
          throw new AuthError(422, 'user_already_exists', 'User already registered');
        }
        insert.run(account);
        if (signUp) insertSignUp.run(account.id, email, phone, signUp.address ?? null, signUp.browser ?? null, now);
        if (signUp?.metadata) userMetadataOf(store).merge(account.id, signUp.metadata);
        const own = { user_id: account.id, created_at: now, updated_at: now };
        // What came before somebody's first day is no news to them.
        const oldNews = JSON.stringify(rows.find('tips', { intrusive: 1 }).map(({ type }) => type));
        rows.write('user_preferences', {
          id: randomUUID(),
          onboarding_completed: 0,
          whats_new_dismissed_intrusive_tips: oldNews,
          ...own,
        });
        rows.write('user_profiles', { id: randomUUID(), ...own });
      });
      return account;
    },

    /**
     * Takes the same time when there is no such account or password, so that nobody can find out which accounts exist.
     */
    hasPassword: async (account: Account | undefined, password: string): Promise<boolean> => {
      const isRight = await passwordMatches(password, account?.password_hash);
      // It may have been changed while it was compared.
      return isRight && account?.password_hash === byId.get(account?.id ?? '')?.password_hash;
    },

    /** All other sessions end: whoever knew the old password is out. */
    setPassword: async (userId: string, password: string, { keepSession }: { keepSession?: string } = {}) => {
      const hash = await hashPassword(password);
      store.transaction(() => {
        updatePassword.run(hash, new Date().toISOString(), userId);
        sessions.endSessions(userId, { except: keepSession });
      });
    },
  };
};
