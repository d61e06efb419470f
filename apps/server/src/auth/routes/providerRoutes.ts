import { foldEmail } from '@quorvelane/domain/foldEmail';
import { type Context, Hono } from 'hono';
import { html } from 'hono/html';
import type { SecureHeadersVariables } from 'hono/secure-headers';
import { z } from 'zod';
import { localPage, localPageHeaders } from '../../http/localPage.ts';
import type { Services } from '../../services.ts';
import { AuthError } from '../AuthError.ts';
import type { Account, SessionAnswer } from '../accounts.ts';
import { challengesOf } from '../challenges.ts';
import { changeWaysIn } from '../changeWaysIn.ts';
import type { Contact } from '../contacts.ts';
import { clearEmptyAccount } from '../deletion/emptyAccounts.ts';
import { identitiesOf, type Provider } from '../identities.ts';
import { returnAddress, withFragment } from '../returnAddress.ts';
import { type TestIdentity, testIdentities } from '../testIdentities.ts';
import { readFullSession, remoteAddress } from './request.ts';

const PROVIDER_NAMES: Record<Provider, string> = { google: 'Google', apple: 'Apple' };

/** Stands in for the provider's own page, on which a person chooses an account and agrees. */
const consentPage = (provider: Provider, nonce: string) =>
  localPage({
    title: `المتابعة باستخدام ${PROVIDER_NAMES[provider]}`,
    nonce,
    content: html`
      <p>هذه الصفحة بديل محلي عن صفحة ${PROVIDER_NAMES[provider]}. يُختار حساب تجريبي:</p>
      <form method="post">
        ${testIdentities
          .filter((identity) => identity.provider === provider)
          .map(
            ({ subject, name, email }) =>
              html`<button name="subject" value="${subject}">${name ?? 'بريد مخفي'}<br /><bdi>${email}</bdi></button>`,
          )}
        <button name="subject" value="">إلغاء</button>
      </form>
    `,
  });

const providerInput = z.enum(['google', 'apple']);

const providerDisabled = () => new AuthError(400, 'provider_disabled', 'Unsupported provider: provider is not enabled');

const readProvider = (c: Context) => {
  const provider = providerInput.safeParse(c.req.query('provider'));
  if (provider.success) return provider.data;
  throw providerDisabled();
};

const errorValues = ({ code, message }: AuthError) => ({
  error: 'server_error',
  error_code: code,
  error_description: message,
});

type Env = { Variables: SecureHeadersVariables };

/** On that page anybody could go on as anybody else: where clinics work, each of these ways says that it is closed. */
const makeClosedRoutes = ({ origin }: Services) => {
  const app = new Hono<Env>();
  app.get('/user/identities/authorize', () => {
    throw providerDisabled();
  });
  app.all('/authorize', (c) => {
    const address = returnAddress(c.req.query('redirect_to'), origin());
    return c.redirect(withFragment(address, errorValues(providerDisabled())), 303);
  });
  return app;
};

/** Signing in with Google and Apple, and linking their accounts, by a page that stands in for theirs. */
export const makeProviderRoutes = (services: Services) => {
  if (services.publicly) return makeClosedRoutes(services);
  const { accounts, store, origin } = services;
  const identities = identitiesOf(store);
  const challenges = challengesOf(store);

  /**
   * Confirms the account's address if it is the identity's, too: the provider knows that the person reads mail sent
   * there.
   */
  const proveAddress = (accountId: string, address: string, options?: { isWayIn: boolean }): Contact | undefined => {
    const contact = { email: foldEmail(address) };
    if (accounts.findAccount(contact)?.id !== accountId) return undefined;
    accounts.setContact(accountId, contact, options);
    return contact;
  };

  /**
   * Signs into the account of the identity, else into that of its address, which the provider has confirmed, else into
   * a new one. An identity that was unlinked stays out.
   */
  const signIn = async (c: Context, { provider, subject, email, name }: TestIdentity): Promise<SessionAnswer> => {
    const known = identities.find(provider, subject);
    if (known) {
      identities.noteSignIn(known.id);
      const contact = proveAddress(known.account_id, email, { isWayIn: true });
      return accounts.startSession(accounts.requireAccount(known.account_id), 'oauth', contact);
    }
    const owner = accounts.findAccount({ email });
    // This tells no stranger of the account: the provider has confirmed whose address it is.
    if (identities.isUnlinked(provider, subject, owner?.id)) {
      throw new AuthError(403, 'identity_unlinked', 'The identity was unlinked from its account');
    }
    const contact = { email: foldEmail(email) };
    const open = (account: Account) => {
      identities.add({ provider, subject, account_id: account.id, email, name });
      return account;
    };
    const signUp = { address: remoteAddress(c, services), browser: c.req.header('user-agent') };
    const account = owner
      ? changeWaysIn(services, owner.id, 'identity', () =>
          open(accounts.setContact(owner.id, contact, { isWayIn: true })),
        )
      : store.transaction(() => open(accounts.addAccount({ email, confirmed: true }, signUp)));
    return accounts.startSession(account, 'oauth', contact);
  };

  /** Goes on with the session that began the link: a new one would owe the second factor again. */
  const link = async (linkId: string, { provider, subject, email, name }: TestIdentity): Promise<SessionAnswer> => {
    const sessionId = challenges.find('identity_link', linkId)?.subject;
    if (!sessionId) throw new AuthError(403, 'session_not_found', 'The link has expired');
    challenges.end(linkId);
    const { user } = await accounts.continueSession(sessionId);
    const owner = identities.find(provider, subject)?.account_id;
    if (owner !== user.id) {
      const add = () => {
        clearEmptyAccount(services, owner, user.id);
        if (identities.find(provider, subject)) {
          throw new AuthError(422, 'identity_already_exists', 'Identity is already linked to another user');
        }
        identities.add({ provider, subject, account_id: user.id, email, name });
      };
      changeWaysIn(services, user.id, 'identity', add, { isFurther: true });
    }
    proveAddress(user.id, email);
    return accounts.continueSession(sessionId);
  };

  const app = new Hono<Env>();

  app.get('/user/identities/authorize', async (c) => {
    const { sessionId } = await readFullSession(c, accounts);
    const query = new URLSearchParams({
      provider: readProvider(c),
      redirect_to: returnAddress(c.req.query('redirect_to'), origin()),
      link: challenges.begin('identity_link', sessionId).id,
    });
    // An emulator doesn't reach the server as "localhost".
    return c.json({ url: `${new URL(c.req.url).origin}/auth/v1/authorize?${query}` });
  });

  app.use('/authorize', localPageHeaders);

  app.get('/authorize', (c) => c.html(consentPage(readProvider(c), c.get('secureHeadersNonce') ?? '')));

  app.post('/authorize', async (c) => {
    const provider = readProvider(c);
    const address = returnAddress(c.req.query('redirect_to'), origin());
    const { subject } = await c.req.parseBody();
    const identity = testIdentities.find((known) => known.provider === provider && known.subject === subject);
    const leave = (values: Record<string, string | number>) => c.redirect(withFragment(address, values), 303);
    if (!identity) {
      return leave({
        error: 'access_denied',
        error_code: 'access_denied',
        error_description: 'The user denied access',
      });
    }
    try {
      const linkId = c.req.query('link');
      const { user: _, ...tokens } = await (linkId ? link(linkId, identity) : signIn(c, identity));
      return leave({ ...tokens, type: linkId ? 'link' : 'signup' });
    } catch (error) {
      if (!(error instanceof AuthError)) throw error;
      return leave(errorValues(error));
    }
  });

  return app;
};
