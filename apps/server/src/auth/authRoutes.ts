import { getConnInfo } from '@hono/node-server/conninfo';
import { type Context, Hono } from 'hono';
import { z } from 'zod';
import { bearerToken } from '../http/bearerToken.ts';
import { reportFailure } from '../http/reportFailure.ts';
import { AuthError } from './AuthError.ts';
import type { Account, Accounts } from './accounts.ts';
import { makeTryLimit } from './tryLimit.ts';
import { userOf } from './userOf.ts';

const API_VERSION = '2024-01-01';

const MINUTE_MS = 60_000;
const PASSWORD_TRIES_PER_ACCOUNT = 10;
// A clinic's devices share one address.
const PASSWORD_TRIES_PER_ADDRESS = 100;

const credentialsInput = z.object({ email: z.string().optional(), phone: z.string().optional(), password: z.string() });
const refreshInput = z.object({ refresh_token: z.string() });
// Strict: a change that is not made here must not look as if it had been.
const userInput = z.strictObject({
  password: z.string(),
  current_password: z.string().optional(),
  code_challenge: z.null().optional(),
  code_challenge_method: z.null().optional(),
});
const scopeInput = z.enum(['global', 'local', 'others']).default('global');

const readBody = async <T>(c: Context, schema: z.ZodType<T>): Promise<T> => {
  let body: unknown;
  try {
    body = await c.req.json();
  } catch {
    throw new AuthError(400, 'bad_json', 'Could not parse request body as JSON');
  }
  const result = schema.safeParse(body);
  if (result.success) return result.data;
  const fields = result.error.issues.flatMap((issue) => ('keys' in issue ? issue.keys : issue.path)).join(', ');
  throw new AuthError(400, 'validation_failed', `Invalid value for: ${fields}`);
};

const readSession = (c: Context, accounts: Accounts) => {
  const token = bearerToken(c.req.raw.headers);
  if (!token) throw new AuthError(401, 'no_authorization', 'This endpoint requires a valid Bearer token');
  return accounts.requireSession(token);
};

/** The part of the hosted sign-in service that the application's stock client calls. */
export const makeAuthRoutes = (accounts: Accounts) => {
  const accountTries = makeTryLimit(PASSWORD_TRIES_PER_ACCOUNT, 5 * MINUTE_MS);
  const addressTries = makeTryLimit(PASSWORD_TRIES_PER_ADDRESS, 5 * MINUTE_MS);

  /** Counts the try before the slow comparison: many tries at once must not all get through. */
  const checkPassword = async (c: Context, account: Account | undefined, contact: string, password: string) => {
    const address = getConnInfo(c).remote.address ?? '';
    const wait = Math.max(accountTries.take(contact), addressTries.take(address));
    if (wait > 0) {
      c.header('retry-after', String(wait));
      throw new AuthError(429, 'over_request_rate_limit', `Too many wrong passwords. Try again in ${wait} seconds.`);
    }
    const isRight = await accounts.hasPassword(account, password);
    if (isRight) {
      accountTries.giveBack(contact);
      addressTries.giveBack(address);
    }
    return isRight;
  };

  const app = new Hono();

  app.use(async (c, next) => {
    c.header('x-supabase-api-version', API_VERSION);
    c.header('cache-control', 'no-store');
    await next();
  });

  app.onError((error, c) => {
    if (error instanceof AuthError) {
      return c.json({ code: error.code, message: error.message, ...error.fields }, error.status);
    }
    reportFailure(`${c.req.method} ${c.req.path}`, error);
    return c.json({ code: 'unexpected_failure', message: 'Unexpected failure, please check server logs' }, 500);
  });

  app.get('/.well-known/jwks.json', (c) => c.json({ keys: [accounts.publicKey] }));

  app.post('/signup', async (c) => {
    const { email, phone, password } = await readBody(c, credentialsInput);
    // A number can only be proved by a code, and the application gives such accounts a password that nobody knows.
    if (!email || phone) throw new AuthError(400, 'phone_provider_disabled', 'Phone signups are disabled');
    if (!z.email().safeParse(email.trim()).success) {
      throw new AuthError(400, 'validation_failed', 'Unable to validate email address: invalid format');
    }
    const account = await accounts.createAccount(
      { email, password, confirmed: false },
      { address: getConnInfo(c).remote.address, browser: c.req.header('user-agent') },
    );
    return c.json(await accounts.startSession(account, 'password'));
  });

  const signInWithPassword = async (c: Context) => {
    const { email, phone, password } = await readBody(c, credentialsInput);
    if (!email && !phone) throw new AuthError(400, 'validation_failed', 'missing email or phone');
    const account = accounts.findAccount(email ? { email } : { phone: phone ?? '' });
    const contact = account?.id ?? email ?? phone ?? '';
    if (!(await checkPassword(c, account, contact, password)) || !account) {
      throw new AuthError(400, 'invalid_credentials', 'Invalid login credentials');
    }
    return c.json(await accounts.startSession(account, 'password'));
  };

  app.post('/token', async (c) => {
    const grant = c.req.query('grant_type');
    if (grant === 'password') return signInWithPassword(c);
    if (grant !== 'refresh_token') throw new AuthError(400, 'validation_failed', 'unsupported_grant_type');
    const { refresh_token } = await readBody(c, refreshInput);
    return c.json(await accounts.refreshSession(refresh_token));
  });

  app.post('/logout', async (c) => {
    const { userId, sessionId } = await readSession(c, accounts);
    const scope = scopeInput.safeParse(c.req.query('scope'));
    if (!scope.success) throw new AuthError(400, 'validation_failed', 'Unsupported logout scope');
    if (scope.data !== 'others') accounts.endSession(sessionId);
    if (scope.data !== 'local') accounts.endSessions(userId, { except: sessionId });
    return c.body(null, 204);
  });

  app.get('/user', async (c) => {
    const { userId } = await readSession(c, accounts);
    return c.json(userOf(accounts.requireAccount(userId)));
  });

  app.put('/user', async (c) => {
    const { userId, sessionId } = await readSession(c, accounts);
    const { password, current_password } = await readBody(c, userInput);
    const account = accounts.requireAccount(userId);
    if (account.password_hash) {
      if (!current_password) {
        throw new AuthError(400, 'current_password_required', 'Current password required when setting new password.');
      }
      if (!(await checkPassword(c, account, userId, current_password))) {
        throw new AuthError(400, 'current_password_invalid', 'The current password is wrong.');
      }
      if (password === current_password) {
        throw new AuthError(422, 'same_password', 'New password should be different from the old password.');
      }
    }
    await accounts.setPassword(userId, password, { keepSession: sessionId });
    return c.json(userOf(accounts.requireAccount(userId)));
  });

  return app;
};
