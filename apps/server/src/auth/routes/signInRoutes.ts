import { randomUUID } from 'node:crypto';
import { setTimeout } from 'node:timers/promises';
import { HOUR_MS } from '@quorvelane/domain/durations';
import { type Context, Hono } from 'hono';
import { z } from 'zod';
import { linkRequestsOf } from '../../deviceLinks/linkRequests.ts';
import { makePace } from '../../limits/makePace.ts';
import { messageLimitsOf } from '../../limits/messageLimits.ts';
import type { Outbox } from '../../outbox/outbox.ts';
import type { Services } from '../../services.ts';
import { SignUpRefused, signUpGateOf } from '../../signUps/gate.ts';
import { NotInvited } from '../../signUps/invitedOnly.ts';
import { makeStrayMessages } from '../../signUps/strayMessages.ts';
import { AuthError, TooManyTries } from '../AuthError.ts';
import type { Account, SessionAnswer, SignUp } from '../accounts.ts';
import { changeWaysIn } from '../changeWaysIn.ts';
import { addressOf, type Contact, contactOf, readContact, readEmail } from '../contacts.ts';
import { clearEmptyAccount } from '../deletion/emptyAccounts.ts';
import { emailChangesOf } from '../emailChanges.ts';
import { knownDevicesOf } from '../knownDevices.ts';
import { noAccountMessage, recoveryMessage, signInMessage } from '../messages.ts';
import { type ConfirmedCode, type Issued, oneTimeCodesOf } from '../oneTimeCodes.ts';
import { hashPassword } from '../passwords.ts';
import { returnAddress, withFragment } from '../returnAddress.ts';
import { sendCodes } from '../sendCodes.ts';
import { metadataInput } from '../userMetadata.ts';
import type { User } from '../userOf.ts';
import { type PasswordCheck, readBody, remoteAddress, strangerOf } from './request.ts';

// Too few to spoil all codes that a contact can get: a stranger elsewhere must not keep its owner out.
const WRONG_CODES_PER_CONTACT_AND_ADDRESS = 10;
/** Slow enough that guessing for months is in vain. */
const ANOTHER_WRONG_CODE_MS = HOUR_MS / 2;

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

const codeRefused = () => new AuthError(403, 'otp_expired', 'Token has expired or is invalid');

/**
 * Routes that open a session, for whoever has none. Whether a contact has an account is told only to who proves that it
 * is theirs: the answers, and the work behind them, are the same for both.
 */
export const makeSignInRoutes = (services: Services, checkPassword: PasswordCheck) => {
  const { accounts, outbox, store, origin } = services;
  const codes = oneTimeCodesOf(store);
  const emailChanges = emailChangesOf(store);
  const knownDevices = knownDevicesOf(store);
  const limits = messageLimitsOf(store);
  const wrongCodes = makePace(WRONG_CODES_PER_CONTACT_AND_ADDRESS, ANOTHER_WRONG_CODE_MS);

  const judgeStray = makeStrayMessages(services);
  const lastTook = { email: 0, phone: 0 };
  /** A message that is left out takes as long as the last one that was sent: else the answer would tell. */
  const sendTo = async (
    c: Context,
    contact: Contact,
    issue: (send: Outbox['send']) => Issued | undefined,
  ): Promise<void> => {
    const kind = 'email' in contact ? 'email' : 'phone';
    let judged: ReturnType<typeof judgeStray> | undefined;
    const send: Outbox['send'] = (message) => {
      judged = judgeStray(contact, strangerOf(c, services, accounts.findAccount(contact)));
      if (judged.isSent) outbox.send(message);
    };
    const start = performance.now();
    await sendCodes(services, contact, () => {
      const issued = issue(send);
      const forget: Issued['forget'] = (failure) => {
        issued?.forget(failure);
        if (failure.isOutage) judged?.giveBack();
      };
      return [issued && { ...issued, forget }];
    });
    if (!judged) return;
    if (judged.isSent) lastTook[kind] = performance.now() - start;
    else await setTimeout(lastTook[kind]);
  };

  /**
   * Answers a session, and marks its device as known to the account if it owes nothing. Sessions that began elsewhere
   * get the mark once they are renewed.
   */
  const open = (c: Context, session: SessionAnswer) => {
    knownDevices.remember(c, session);
    return c.json(session);
  };

  const signUpOf = (c: Context, passwordHash?: string): SignUp => ({
    passwordHash,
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
    // In one transaction: a code is not used up when the gate refuses its account, and gets the same answer again.
    const opened = store.transaction(() => {
      const confirmed = confirmCode();
      return confirmed && { account: openAccount(confirmed), contact: contactOf(confirmed.contact) };
    });
    if (!opened?.account) throw codeRefused();
    return accounts.startSession(opened.account, 'otp', opened.contact);
  };

  const recover = async (contact: Contact, token: string): Promise<SessionAnswer> => {
    const { accountId } = codes.confirm('recovery', addressOf(contact), token) ?? {};
    if (!accountId) throw codeRefused();
    return accounts.startSession(accounts.setContact(accountId, contact, { isWayIn: true }), 'recovery', contact);
  };

  /** The contact may have opened an empty account before, by a sign-in with it. */
  const addContact = (accountId: string, contact: Contact): Account => {
    clearEmptyAccount(services, accounts.findAccount(contact)?.id, accountId);
    return accounts.setContact(accountId, contact);
  };

  /** Answers no session: the client would put it in the place of its own, which may be at "aal2". */
  const changeEmail = (contact: Contact, token: string): User => {
    const email = addressOf(contact);
    const { accountId } = codes.confirm('email_change', email, token) ?? {};
    const change = accountId && emailChanges.find(accountId);
    if (!change) throw codeRefused();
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

  const changePhone = (contact: Contact, token: string): User => {
    const { accountId } = codes.confirm('phone_change', addressOf(contact), token) ?? {};
    if (!accountId) throw codeRefused();
    const setPhone = () => addContact(accountId, contact);
    return accounts.describe(changeWaysIn(services, accountId, 'phone', setPhone));
  };

  const confirm = (type: z.infer<typeof verifyInput>['type'], contact: Contact, token: string, ownerId?: string) => {
    switch (type) {
      case 'recovery':
        return recover(contact, token);
      case 'email_change':
        return changeEmail(contact, token);
      case 'phone_change':
        return changePhone(contact, token);
      default:
        return signIn(() => codes.confirm('sign_in', addressOf(contact), token, ownerId));
    }
  };

  const app = new Hono();

  app.post('/signup', async (c) => {
    const input = await readBody(c, credentialsInput);
    const contact = readContact(input);
    const asker = strangerOf(c, services, accounts.findAccount(contact));
    // Judged whether or not there is such an account, so that the answer doesn't tell.
    if ('email' in contact) signUpGateOf(store).judge(contact.email);
    await limits.waitForTurn(addressOf(contact), asker);
    // With a number the application sends a password that nobody knows: kept, it would be asked for later.
    const waiting = { key: asker.network, kind: 'new account', signal: c.req.raw.signal };
    const passwordHash = 'email' in contact ? await hashPassword(input.password, waiting) : undefined;
    const signUp = { ...signUpOf(c, passwordHash), metadata: input.data };
    const now = new Date().toISOString();
    await sendTo(c, contact, (send) => {
      const issued = codes.issueOrShare({ purpose: 'sign_in', contact: addressOf(contact), asker, signUp });
      // No link: followed by the address's owner, it would open an account with a stranger's password.
      if (issued) send(signInMessage(contact, issued.code));
      return issued;
    });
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
    await limits.waitForTurn(addressOf(contact), strangerOf(c, services, accounts.findAccount(contact)));
    await sendTo(c, contact, (send) => {
      const account = accounts.findAccount(contact);
      const asker = strangerOf(c, services, account);
      const signUp = input.create_user ? signUpOf(c) : undefined;
      const accountId = asker.device && account?.id;
      const request = { contact: addressOf(contact), asker, accountId, signUp };
      const issued = codes.issueOrShare({ purpose: 'sign_in', ...request });
      const link = issued && 'email' in contact ? linkOf(c, issued.link) : undefined;
      if (issued) send(signInMessage(contact, issued.code, link));
      return issued;
    });
    return c.json({});
  });

  app.post('/recover', async (c) => {
    const email = readEmail((await readBody(c, recoverInput)).email);
    await limits.waitForTurn(email, strangerOf(c, services, accounts.findAccount({ email })));
    await sendTo(c, { email }, (send) => {
      const account = accounts.findAccount({ email });
      const accountId = account?.id;
      const asker = strangerOf(c, services, account);
      const issued = codes.issueOrShare({ purpose: 'recovery', contact: email, asker, accountId });
      const page = returnAddress(c.req.query('redirect_to'), origin());
      if (issued) send(accountId ? recoveryMessage(email, issued.code, page) : noAccountMessage(email));
      return issued;
    });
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
    const key = `${device ?? network} ${addressOf(contact)}`;
    // Where no code is awaited there is nothing to guess: else millions of made-up addresses would fill the memory.
    const wait = codes.isAwaited(purposeOf(type), addressOf(contact)) ? wrongCodes.take(key) : 0;
    if (wait) throw new TooManyTries(wait, 'over_request_rate_limit');
    try {
      const answer = await confirm(type, contact, token, device && account?.id);
      wrongCodes.giveBack(key);
      return 'user' in answer ? open(c, answer) : c.json(answer);
    } catch (error) {
      if (error instanceof SignUpRefused || error instanceof NotInvited) wrongCodes.giveBack(key);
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
