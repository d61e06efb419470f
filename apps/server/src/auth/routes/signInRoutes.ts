import { randomUUID } from 'node:crypto';
import { HOUR_MS } from '@quorvelane/domain/durations';
import { type Context, Hono } from 'hono';
import { z } from 'zod';
import { linkRequestsOf } from '../../deviceLinks/linkRequests.ts';
import { reportFailure } from '../../http/reportFailure.ts';
import { makePace } from '../../limits/makePace.ts';
import type { Waiting } from '../../limits/makeTurns.ts';
import type { Stranger } from '../../limits/messageLimits.ts';
import { paidMessagesOf } from '../../limits/paidMessages.ts';
import { type Counts, giveBackEach, takeEach } from '../../limits/takeEach.ts';
import type { Outbox } from '../../outbox/outbox.ts';
import type { Services } from '../../services.ts';
import { SignUpRefused, signUpGateOf } from '../../signUps/gate.ts';
import { isInvited, NotInvited } from '../../signUps/invitedOnly.ts';
import { makeStrayMessages } from '../../signUps/strayMessages.ts';
import { AuthError, TooManyTries } from '../AuthError.ts';
import type { Account, SessionAnswer, SignUp } from '../accounts.ts';
import { changeWaysIn } from '../changeWaysIn.ts';
import { addressOf, type Contact, contactOf, readContact, readEmail } from '../contacts.ts';
import { clearEmptyAccount } from '../deletion/emptyAccounts.ts';
import { emailChangesOf } from '../emailChanges.ts';
import { knownDevicesOf } from '../knownDevices.ts';
import { noAccountMessage, recoveryMessage, signInMessage } from '../messages.ts';
import { type ConfirmedCode, type Guesser, type Issued, oneTimeCodesOf } from '../oneTimeCodes.ts';
import { hashPassword, refuseWeak } from '../passwords.ts';
import { returnAddress, withFragment } from '../returnAddress.ts';
import { demandWayTo, sendCodes } from '../sendCodes.ts';
import { metadataInput } from '../userMetadata.ts';
import type { User } from '../userOf.ts';
import { type PasswordCheck, readBody, remoteAddress, strangerOf } from './request.ts';

// Too few to spoil all codes that a contact can get: a stranger elsewhere must not keep its owner out.
const WRONG_CODES_PER_CONTACT_AND_ADDRESS = 10;
/** Slow enough that guessing for months is in vain. */
const ANOTHER_WRONG_CODE_MS = HOUR_MS / 2;
/**
 * For guesses from many addresses: more than three of them have. They never use up the first try of whoever has asked for
 * the code.
 */
const WRONG_CODES_PER_CONTACT = 40;
const ANOTHER_WRONG_CODE_OF_ALL_MS = HOUR_MS / 40;

const contactInput = { email: z.string().optional(), phone: z.string().optional() };
const credentialsInput = z.object({ ...contactInput, password: z.string(), data: metadataInput.optional() });
const codeRequestInput = z.object({
  ...contactInput,
  create_user: z.boolean().default(true),
});
const recoverInput = z.object({ email: z.string() });
const refreshInput = z.object({ refresh_token: z.string() });
const verifyInput = z.object({
  ...contactInput,
  type: z.enum(['email', 'signup', 'magiclink', 'sms', 'recovery', 'email_change', 'phone_change']),
  token: z.string().default(''),
  token_hash: z.string().optional(),
});

const purposeOf = (type: z.infer<typeof verifyInput>['type']) =>
  type === 'recovery' || type === 'email_change' || type === 'phone_change' ? type : 'sign_in';

/** A code that somebody asks for who isn't signed in. */
type Wanted = {
  purpose: 'sign_in' | 'recovery';
  contact: Contact;
  issue: (send: Outbox['send'], asker: Stranger, passwordHash?: string) => Issued | undefined;
  /** Of a new account. */
  password?: string;
};

const codeRefused = () => new AuthError(403, 'otp_expired', 'Token has expired or is invalid');

/**
 * Routes that open a session, for whoever has none. Whether a contact has an account is told only to who proves that it
 * is theirs: the answers, and the work behind them, are the same for both.
 */
export const makeSignInRoutes = (services: Services, checkPassword: PasswordCheck) => {
  const { accounts, outbox, rows, store, origin } = services;
  const codes = oneTimeCodesOf(store);
  const emailChanges = emailChangesOf(store);
  const knownDevices = knownDevicesOf(store);
  const wrongCodes = makePace(
    'wrong codes for one contact, one network or device',
    WRONG_CODES_PER_CONTACT_AND_ADDRESS,
    ANOTHER_WRONG_CODE_MS,
  );
  const wrongCodesOfAll = makePace(
    'wrong codes for one contact, all networks',
    WRONG_CODES_PER_CONTACT,
    ANOTHER_WRONG_CODE_OF_ALL_MS,
  );

  const hashNew = async ({ contact, password }: Wanted, waiting: Waiting) =>
    password === undefined
      ? undefined
      : hashPassword(password, { ...waiting, kind: 'new account' }, codes.saltFor(addressOf(contact)));

  const paidMessages = paidMessagesOf(store);
  const takeStrayRoom = makeStrayMessages(services);

  /** Sends the code if the server knows the contact: it has an account, or an invitation of its own. */
  const sendIfKnown = async (wanted: Wanted, stranger: Stranger): Promise<void> => {
    const { purpose, contact, issue } = wanted;
    const asker = { ...stranger, isInCrowd: true };
    const hasAccount = accounts.findAccount(contact) !== undefined;
    if (!hasAccount && !isInvited(rows, contact)) {
      // Nobody reads this one. But guesses at a code are answered otherwise than at none, and would tell who is known.
      codes.issue({ purpose, contact: addressOf(contact), asker, isUnsent: true });
      return;
    }
    const passwordHash = hasAccount ? undefined : await hashNew(wanted, { key: asker.network });
    const send: Outbox['send'] = (message) => {
      const isPaidFor = 'email' in contact || takeEach(paidMessages.toOwner(true)) === 0;
      if (isPaidFor) outbox.send(message);
    };
    await sendCodes(services, contact, () => [issue(send, asker, passwordHash)]);
  };

  /**
   * Sends the code. When strangers have asked for too many, only contacts that the server knows get theirs, and
   * everybody reads so. That is answered before any of it is done: neither the answer nor its time tells who is known.
   */
  const sendTo = async (c: Context, wanted: Wanted): Promise<void> => {
    const { contact, issue } = wanted;
    demandWayTo(services, contact);
    const asker = strangerOf(c, services, accounts.findAccount(contact));
    const room = takeStrayRoom('email' in contact ? 'email' : 'phone', asker);
    if (!room) {
      // A server that ends leaves some unsent: they are asked for again.
      const report = (error: Error) =>
        error instanceof AuthError || !store.sqlite.open || reportFailure('Codes in a crowd', error);
      setImmediate(() => sendIfKnown(wanted, asker).catch(report));
      // A success: installed applications that don't know this code go on to where people enter theirs.
      throw new AuthError(200, 'codes_run_short', 'Codes are only sent to those who have an account or an invitation');
    }
    const passwordHash = await hashNew(wanted, { key: asker.network, signal: c.req.raw.signal });
    await sendCodes(services, contact, () => {
      const issued = issue(outbox.send, asker, passwordHash);
      const forget: Issued['forget'] = (failure) => {
        issued?.forget(failure);
        if (failure.isOutage) giveBackEach(room);
      };
      return [issued && { ...issued, forget }];
    });
  };

  /**
   * Answers a session, and marks its device as known to the account if it owes nothing. Sessions that began elsewhere
   * get the mark once they are renewed.
   */
  const open = (c: Context, session: SessionAnswer) => {
    knownDevices.remember(c, session);
    return c.json(session);
  };

  const signUpOf = (c: Context): SignUp => ({
    address: remoteAddress(c, services),
    browser: c.req.header('user-agent'),
  });

  const linkOf = (c: Context, link: string) => {
    const query = new URLSearchParams({ token: link, type: 'magiclink' });
    query.set('redirect_to', returnAddress(c.req.query('redirect_to'), origin()));
    return `${origin()}/auth/v1/verify?${query}`;
  };

  /**
   * The account of a proven contact. If there is none, it is made now, unless the code was only asked for to sign in.
   */
  const openAccount = ({ contact, signUp }: ConfirmedCode): Account | undefined => {
    const proven = contactOf(contact);
    const known = accounts.findAccount(proven);
    if (known) return accounts.setContact(known.id, proven, { isWayIn: true });
    return signUp && accounts.addAccount({ ...proven, confirmed: true }, signUp);
  };

  const signIn = async (confirmCode: () => ConfirmedCode | undefined): Promise<SessionAnswer> => {
    // In one transaction: a code is not used up when it opens no account, and gets the same answer again. What is known of
    // who asked for it would else be forgotten, and a stranger could sign up with the address as if nobody had.
    const opened = store.transaction(() => {
      const confirmed = confirmCode();
      if (!confirmed) return undefined;
      const account = openAccount(confirmed);
      if (!account) throw codeRefused();
      return { account, contact: contactOf(confirmed.contact) };
    });
    if (!opened) throw codeRefused();
    return accounts.startSession(opened.account, 'otp', opened.contact);
  };

  const recover = async (contact: Contact, token: string, guesser: Guesser): Promise<SessionAnswer> => {
    const { accountId } = codes.confirm('recovery', addressOf(contact), token, guesser) ?? {};
    // Its owner may have left the address since then because somebody else reads it.
    if (!accountId || accounts.findAccount(contact)?.id !== accountId) throw codeRefused();
    return accounts.startSession(accounts.setContact(accountId, contact, { isWayIn: true }), 'recovery', contact);
  };

  /** The contact may have opened an empty account before, by a sign-in with it. */
  const addContact = (accountId: string, contact: Contact): Account => {
    clearEmptyAccount(services, accounts.findAccount(contact)?.id, accountId);
    return accounts.setContact(accountId, contact);
  };

  /** Answers no session: the client would put it in the place of its own, which may be at "aal2". */
  const changeEmail = (contact: Contact, token: string, guesser: Guesser): User => {
    const email = addressOf(contact);
    const { accountId } = codes.confirm('email_change', email, token, guesser) ?? {};
    const change = accountId && emailChanges.find(accountId);
    // Codes to addresses that were wanted before are still valid, and must not count as the present one's consent.
    if (!change || (email !== change.email && email !== accounts.requireAccount(accountId).email)) throw codeRefused();
    return store.transaction(() => {
      const confirmed = { ...change, [email === change.email ? 'is_new_confirmed' : 'is_old_confirmed']: 1 as const };
      if (!confirmed.is_new_confirmed || !confirmed.is_old_confirmed) {
        emailChanges.write(confirmed);
        return accounts.describe(accounts.requireAccount(accountId));
      }
      emailChanges.remove(accountId);
      const setEmail = () => addContact(accountId, { email: change.email });
      return accounts.describe(changeWaysIn(services, accountId, 'email', setEmail));
    });
  };

  const changePhone = (contact: Contact, token: string, guesser: Guesser): User => {
    const { accountId } = codes.confirm('phone_change', addressOf(contact), token, guesser) ?? {};
    if (!accountId) throw codeRefused();
    const setPhone = () => addContact(accountId, contact);
    return accounts.describe(changeWaysIn(services, accountId, 'phone', setPhone));
  };

  const confirm = (purpose: ReturnType<typeof purposeOf>, contact: Contact, token: string, guesser: Guesser) => {
    switch (purpose) {
      case 'recovery':
        return recover(contact, token, guesser);
      case 'email_change':
        return changeEmail(contact, token, guesser);
      case 'phone_change':
        return changePhone(contact, token, guesser);
      case 'sign_in':
        return signIn(() => codes.confirm('sign_in', addressOf(contact), token, guesser));
    }
  };

  const app = new Hono();

  app.post('/signup', async (c) => {
    const input = await readBody(c, credentialsInput);
    const contact = readContact(input);
    // Both judged whether or not there is such an account, so that the answer doesn't tell.
    if ('email' in contact) {
      signUpGateOf(store).judge(contact.email);
      refuseWeak(input.password);
    }
    const signUp = { ...signUpOf(c), metadata: input.data };
    await sendTo(c, {
      purpose: 'sign_in',
      contact,
      // With a number the application sends a password that nobody knows: kept, it would be asked for later.
      password: 'email' in contact ? input.password : undefined,
      issue: (send, asker, passwordHash) => {
        const request = { contact: addressOf(contact), asker, signUp: { ...signUp, passwordHash } };
        const issued = codes.issueOrShare({ purpose: 'sign_in', ...request });
        // No link: followed by the address's owner, it would open an account with a stranger's password.
        if (issued) send(signInMessage(contact, issued.code));
        return issued;
      },
    });
    const now = new Date().toISOString();
    return c.json({
      id: randomUUID(),
      aud: 'authenticated',
      role: 'authenticated',
      email: '',
      phone: '',
      ...contact,
      confirmation_sent_at: now,
      created_at: now,
      updated_at: now,
      app_metadata: {},
      user_metadata: {},
      is_anonymous: false,
    });
  });

  app.post('/otp', async (c) => {
    const input = await readBody(c, codeRequestInput);
    const contact = readContact(input);
    const signUp = input.create_user ? signUpOf(c) : undefined;
    const issue: Wanted['issue'] = (send, asker) => {
      const accountId = asker.device && accounts.findAccount(contact)?.id;
      const request = { contact: addressOf(contact), asker, accountId, signUp };
      const issued = codes.issueOrShare({ purpose: 'sign_in', ...request });
      const link = issued && 'email' in contact ? linkOf(c, issued.link) : undefined;
      if (issued) send(signInMessage(contact, issued.code, link));
      return issued;
    };
    await sendTo(c, { purpose: 'sign_in', contact, issue });
    return c.json({});
  });

  app.post('/recover', async (c) => {
    const email = readEmail((await readBody(c, recoverInput)).email);
    const issue: Wanted['issue'] = (send, asker) => {
      const accountId = accounts.findAccount({ email })?.id;
      const issued = codes.issueOrShare({ purpose: 'recovery', contact: email, asker, accountId });
      const page = returnAddress(c.req.query('redirect_to'), origin());
      if (issued) send(accountId ? recoveryMessage(email, issued.code, page) : noAccountMessage(email));
      return issued;
    };
    await sendTo(c, { purpose: 'recovery', contact: { email }, issue });
    return c.json({});
  });

  app.post('/verify', async (c) => {
    const { type, token, token_hash, ...input } = await readBody(c, verifyInput);
    if (token_hash !== undefined) {
      const linked = linkRequestsOf(store).redeem(token_hash);
      if (linked?.accountId) {
        const contact = linked.openedBy ? contactOf(linked.openedBy) : undefined;
        return open(c, await accounts.startSession(accounts.requireAccount(linked.accountId), linked.method, contact));
      }
      return open(c, await signIn(() => codes.confirmLink('sign_in', token_hash)));
    }
    const contact = readContact(input);
    const account = accounts.findAccount(contact);
    const { network, device } = strangerOf(c, services, account);
    const address = addressOf(contact);
    const purpose = purposeOf(type);
    const guesser = { network, ownerId: device && account?.id };
    const ofAll: Counts = codes.isUntried(purpose, address, guesser)
      ? []
      : [[wrongCodesOfAll, `${device ? 'known devices' : 'strangers'} ${purpose} ${address}`]];
    // Where no code is awaited there is nothing to guess: else millions of made-up addresses would fill the memory.
    const counts: Counts = codes.isAwaited(purpose, address, guesser)
      ? [[wrongCodes, `${device ?? network} ${address}`], ...ofAll]
      : [];
    const wait = takeEach(counts);
    if (wait) throw new TooManyTries(wait, 'over_request_rate_limit');
    try {
      const answer = await confirm(purpose, contact, token, guesser);
      giveBackEach(counts);
      return 'user' in answer ? open(c, answer) : c.json(answer);
    } catch (error) {
      if (error instanceof SignUpRefused || error instanceof NotInvited) giveBackEach(counts);
      throw error;
    }
  });

  // The link in a message.
  app.get('/verify', async (c) => {
    const address = returnAddress(c.req.query('redirect_to'), origin());
    c.header('referrer-policy', 'no-referrer');
    try {
      const { user: _, ...tokens } = await signIn(() => codes.confirmLink('sign_in', c.req.query('token') ?? ''));
      return c.redirect(withFragment(address, { ...tokens, type: 'magiclink' }), 303);
    } catch (error) {
      if (!(error instanceof AuthError)) throw error;
      const { code, message } = error;
      return c.redirect(withFragment(address, { error_code: code, error_description: message }), 303);
    }
  });

  const signInWithPassword = async (c: Context) => {
    const { password, ...input } = await readBody(c, credentialsInput);
    const contact = readContact(input);
    const account = accounts.findAccount(contact);
    // Tries are counted by contact, not by account: a common count would tell that an address and a number belong
    // together.
    if (!(await checkPassword(c, account, addressOf(contact), password)) || !account) {
      throw new AuthError(400, 'invalid_credentials', 'Invalid login credentials');
    }
    const kind = 'email' in contact ? 'email' : 'phone';
    if (!account[`${kind}_confirmed_at`]) throw new AuthError(400, `${kind}_not_confirmed`, `${kind} not confirmed`);
    return open(c, await accounts.startSession(account, 'password', contact));
  };

  app.post('/token', async (c) => {
    const grant = c.req.query('grant_type');
    if (grant === 'password') return signInWithPassword(c);
    if (grant === 'id_token') {
      throw new AuthError(400, 'provider_disabled', 'Tokens of Google and Apple cannot be checked here');
    }
    if (grant !== 'refresh_token') throw new AuthError(400, 'validation_failed', 'unsupported_grant_type');
    const { refresh_token } = await readBody(c, refreshInput);
    return open(c, await accounts.refreshSession(refresh_token));
  });

  return app;
};
