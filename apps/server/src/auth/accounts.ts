import { randomUUID } from 'node:crypto';
import { foldEmail } from '@quorvelane/domain/foldEmail';
import type { Waiting } from '../limits/makeTurns.ts';
import type { PublicSettings } from '../publicSettings.ts';
import { signUpGateOf } from '../signUps/gate.ts';
import { makeInvitedOnly } from '../signUps/invitedOnly.ts';
import { signUpsOf } from '../signUps/signUps.ts';
import type { Rows } from '../store/rows.ts';
import type { Store } from '../store/store.ts';
import { AuthError } from './AuthError.ts';
import { addressOf, type Contact, foldPhone, kindOf } from './contacts.ts';
import { emailChangesOf } from './emailChanges.ts';
import { oneTimeCodesOf } from './oneTimeCodes.ts';
import { hashPassword, passwordMatches } from './passwords.ts';
import { makeSessions } from './sessions.ts';
import { type UserMetadata, userMetadataOf } from './userMetadata.ts';
import { userOf } from './userOf.ts';
import { type ContactKind, vouchedContactsOf } from './vouchedContacts.ts';

export type { Session, SessionAnswer } from './sessions.ts';

export type Account = {
  id: string;
  email: string | null;
  /** Null until the address is good for signing in. Rights may depend only on `provenContactsOf`. */
  email_confirmed_at: string | null;
  /** Digits only, with the country code. */
  phone: string | null;
  phone_confirmed_at: string | null;
  password_hash: string | null;
  created_at: string;
  updated_at: string;
};

export type NewAccount = {
  /** Chosen beforehand by work that must find the account again after a restart. */
  id?: string;
  email?: string;
  phone?: string;
  passwordHash?: string;
  confirmed: boolean;
};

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

type Needs = { store: Store; rows: Rows; origin: () => string; publicly?: PublicSettings };

export const makeAccounts = ({ store, rows, origin, publicly }: Needs) => {
  const { sqlite } = store;
  const byId = sqlite.prepare<[string], Account>('select * from accounts where id = ?');
  const byEmail = sqlite.prepare<[string], Account>('select * from accounts where email = ?');
  const byPhone = sqlite.prepare<[string], Account>('select * from accounts where phone = ?');
  const insert = sqlite.prepare<Account>(`
    insert into accounts values (
      @id, @email, @email_confirmed_at, @phone, @phone_confirmed_at, @password_hash, @created_at, @updated_at
    )
  `);
  const updateContacts = sqlite.prepare<Account>(`
    update accounts set email = @email, email_confirmed_at = @email_confirmed_at, phone = @phone,
      phone_confirmed_at = @phone_confirmed_at, updated_at = @updated_at
    where id = @id
  `);
  // Reads only the index of addresses, not the table.
  const countByDomain = sqlite
    .prepare<{ domain: string }, number>(`
      select count(*) from accounts where substr(email, -1 - length(@domain)) in ('@' || @domain, '.' || @domain)
    `)
    .pluck();
  // Foreign keys take along all else that the sign-in service keeps of the account.
  const removeAccount = sqlite.prepare('delete from accounts where id = ?');
  const updatePassword = sqlite.prepare('update accounts set password_hash = ?, updated_at = ? where id = ?');

  const findAccount = (by: { id: string } | { email: string } | { phone: string }): Account | undefined => {
    if ('id' in by) return byId.get(by.id);
    if ('email' in by) return byEmail.get(foldEmail(by.email));
    return byPhone.get(foldPhone(by.phone));
  };

  /** Refuses a contact that another account has. */
  const refuseTaken = (id: string, contact: Contact): void => {
    const other = 'email' in contact ? byEmail.get(contact.email) : byPhone.get(contact.phone);
    if (!other || other.id === id) return;
    const kind = kindOf(contact);
    throw new AuthError(422, `${kind}_exists`, `A user with this ${kind} has already been registered`);
  };

  const requireAccount = (id: string): Account => {
    const account = byId.get(id);
    if (!account) throw new AuthError(403, 'user_not_found', 'User from sub claim in JWT does not exist');
    return account;
  };

  const describe = userOf(store);
  const vouched = vouchedContactsOf(store);
  const codes = oneTimeCodesOf(store);
  const signUps = signUpsOf(store);
  const gate = signUpGateOf(store);
  const demandInvitation = makeInvitedOnly({ rows, publicly });
  const emailChanges = emailChangesOf(store);
  const sessions = makeSessions({ store, rows, origin, findAccount, describe });

  /**
   * Every account is made here, synchronously, so that it can be part of a transaction. `signUp` is given when the
   * person makes it themselves: only then may they be refused.
   */
  const addAccount = (details: NewAccount, signUp?: SignUp): Account => {
    const now = new Date().toISOString();
    const email = details.email ? foldEmail(details.email) : null;
    const phone = details.phone ? foldPhone(details.phone) : null;
    const decision = signUp ? gate.judge(email) : null;
    const account: Account = {
      id: details.id ?? randomUUID(),
      email,
      email_confirmed_at: email && details.confirmed ? now : null,
      phone,
      phone_confirmed_at: phone && details.confirmed ? now : null,
      password_hash: details.passwordHash ?? signUp?.passwordHash ?? null,
      created_at: now,
      updated_at: now,
    };
    store.transaction(() => {
      if ((email && byEmail.get(email)) || (phone && byPhone.get(phone))) {
        throw new AuthError(422, 'user_already_exists', 'User already registered');
      }
      insert.run(account);
      if (signUp) {
        const { address = null, browser = null, metadata } = signUp;
        signUps.add({ account_id: account.id, email, phone, address, browser, created_at: now, decision });
        if (decision) gate.count(decision);
        if (metadata) userMetadataOf(store).merge(account.id, metadata);
      }
      const own = { user_id: account.id, created_at: now, updated_at: now };
      // Announcements from before the first day count as dismissed: they are no news to a new user.
      const oldNews = JSON.stringify(rows.find('tips', { intrusive: 1 }).map(({ type }) => type));
      rows.write('user_preferences', {
        id: randomUUID(),
        onboarding_completed: 0,
        whats_new_dismissed_intrusive_tips: oldNews,
        ...own,
      });
      rows.write('user_profiles', { id: randomUUID(), ...own });
      if (signUp) demandInvitation(account);
    });
    return account;
  };

  return {
    ...sessions,
    findAccount,
    requireAccount,
    describe,

    /**
     * Stores a contact whose messages its owner has just proved to read; `isWayIn`: by signing in with it. A contact
     * that an operator gave stays marked as such (see `vouchedContactsOf`), unless it was confirmed from within an
     * account that nobody has entered but by its other contact.
     */
    setContact: (id: string, contact: Contact, { isWayIn = false }: { isWayIn?: boolean } = {}): Account =>
      store.transaction(() => {
        const account = requireAccount(id);
        const kind = kindOf(contact);
        refuseTaken(id, contact);
        const other = account[kind === 'email' ? 'phone' : 'email'];
        if (isWayIn || sessions.wasOpenedOtherwise(id, other)) vouched.prove(id, kind);
        else vouched.remove(id, kind);
        if (account[kind] === addressOf(contact) && account[`${kind}_confirmed_at`]) return account;
        const now = new Date().toISOString();
        const changed = { ...account, ...contact, [`${kind}_confirmed_at`]: now, updated_at: now };
        updateContacts.run(changed);
        return changed;
      }),

    /**
     * Gives an account a contact in its owner's place. Confirmed, it is good for signing in at once; else as soon as a
     * code that was sent there is entered. What the owner has proved stays proved.
     */
    giveContact: (id: string, contact: Contact, { isConfirmed }: { isConfirmed: boolean }): Account =>
      store.transaction(() => {
        const account = requireAccount(id);
        const kind = kindOf(contact);
        refuseTaken(id, contact);
        const isKnown = account[kind] === addressOf(contact);
        if (isKnown && (account[`${kind}_confirmed_at`] || !isConfirmed)) return account;
        const now = new Date().toISOString();
        const changed = { ...account, ...contact, [`${kind}_confirmed_at`]: isConfirmed ? now : null, updated_at: now };
        codes.endWaysIn(id);
        updateContacts.run(changed);
        // Also codes to the new contact: whoever asked for one before did not ask for this account.
        codes.endWaysIn(id);
        if (kind === 'email') emailChanges.remove(id);
        vouched.add(id, kind);
        return changed;
      }),

    /** The address and the number that the owner has proved to read: only these may open what is meant for them. */
    provenContactsOf: (id: string): { email: string | null; phone: string | null } => {
      const { email, email_confirmed_at, phone, phone_confirmed_at } = requireAccount(id);
      const unproven = vouched.of(id).flatMap(({ kind, is_proven }) => (is_proven ? [] : kind));
      return {
        email: email_confirmed_at && !unproven.includes('email') ? email : null,
        phone: phone_confirmed_at && !unproven.includes('phone') ? phone : null,
      };
    },

    /** How many accounts have an address on the domain, or on one below it. */
    countOnDomain: (domain: string): number => countByDomain.get({ domain }) ?? 0,

    removeContact: (id: string, kind: ContactKind): void => {
      const updated_at = new Date().toISOString();
      store.transaction(() =>
        updateContacts.run({ ...requireAccount(id), [kind]: null, [`${kind}_confirmed_at`]: null, updated_at }),
      );
    },
    removePassword: (id: string): void =>
      void store.transaction(() => updatePassword.run(null, new Date().toISOString(), id)),

    removeAccount: (id: string): void => {
      store.transaction(() => {
        sessions.endSessions(id);
        signUps.remove(id);
        removeAccount.run(id);
      });
    },

    addAccount,

    /** `addAccount` with a password that has yet to be hashed. */
    createAccount: async ({ password, ...details }: Omit<NewAccount, 'passwordHash'> & { password?: string }) =>
      addAccount({ ...details, passwordHash: password === undefined ? undefined : await hashPassword(password) }),

    /**
     * Takes the same time when there is no such account or password, so that nobody can find out which accounts exist.
     */
    hasPassword: async (account: Account | undefined, password: string, waiting?: Waiting): Promise<boolean> => {
      const isRight = await passwordMatches(password, account?.password_hash, waiting);
      // It may have been changed while it was compared.
      return isRight && account?.password_hash === byId.get(account?.id ?? '')?.password_hash;
    },

    /**
     * All other sessions end: whoever knew the old password is out. `judge` is called in the transaction that sets it,
     * and can still refuse.
     */
    setPassword: async (
      userId: string,
      password: string,
      { keepSession, judge }: { keepSession?: string; judge?: () => void } = {},
    ) => {
      const hash = await hashPassword(password, { key: keepSession ?? userId });
      store.transaction(() => {
        judge?.();
        updatePassword.run(hash, new Date().toISOString(), userId);
        sessions.endSessions(userId, { except: keepSession });
      });
    },
  };
};
