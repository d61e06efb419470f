import type { HttpBindings } from '@hono/node-server';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import type { Context } from 'hono';
import type { z } from 'zod';
import { bearerToken } from '../../http/bearerToken.ts';
import { callerAddress } from '../../http/callerAddress.ts';
import { inCrowd } from '../../limits/inCrowd.ts';
import { makePace } from '../../limits/makePace.ts';
import type { Waiting } from '../../limits/makeTurns.ts';
import type { Stranger } from '../../limits/messageLimits.ts';
import { networkOf } from '../../limits/networkOf.ts';
import { networksAtWorkOf } from '../../limits/networksAtWork.ts';
import { type Counts, giveBackEach, takeEach } from '../../limits/takeEach.ts';
import type { Services } from '../../services.ts';
import { AuthError, TooManyTries } from '../AuthError.ts';
import type { Account, Accounts, Session } from '../accounts.ts';
import { knownDevicesOf } from '../knownDevices.ts';
import { waitAsIfCompared } from '../passwords.ts';

// Counted by address as well, so that nobody else's guesses keep the owner out.
const PASSWORD_TRIES_PER_ACCOUNT_AND_ADDRESS = 10;
const ANOTHER_TRY_PER_ACCOUNT_AND_ADDRESS_MS = MINUTE_MS / 2;
// Whoever is signed in has as many in each of the first sessions, and these in all others together.
const PASSWORD_TRIES_OF_LATER_SESSIONS = 5;
const ANOTHER_TRY_OF_LATER_SESSIONS_MS = MINUTE_MS;
// For guesses from many addresses. They don't count for devices on which the owner was signed in before.
const PASSWORD_TRIES_PER_ACCOUNT = 30;
const ANOTHER_TRY_PER_ACCOUNT_MS = MINUTE_MS / 6;
// Few enough that those who ask next needn't wait long for them.
const PASSWORDS_AT_ONCE_PER_ADDRESS = 30;
const ANOTHER_PASSWORD_MS = 1000;
// Whoever is in their own account needs one, or a second one after a slip. Beyond this, a network waits behind others.
const HURRIED_PASSWORDS_PER_ADDRESS = 2;
const ANOTHER_HURRIED_PASSWORD_MS = MINUTE_MS;

export const remoteAddress = (c: Context, services: Pick<Services, 'publicly'>): string =>
  callerAddress((c.env as HttpBindings).incoming, services);

/** Somebody who isn't signed in, and wants into this account, if there is one. */
export const strangerOf = (
  c: Context,
  services: Pick<Services, 'store' | 'publicly'>,
  account: Account | undefined,
): Stranger => ({
  network: networkOf(remoteAddress(c, services)),
  device: knownDevicesOf(services.store).find(c, account?.id),
});

export const readBody = async <T>(c: Context, schema: z.ZodType<T>): Promise<T> => {
  let body: unknown;
  try {
    body = await c.req.json();
  } catch {
    throw new AuthError(400, 'bad_json', 'Could not parse request body as JSON');
  }
  const result = schema.safeParse(body);
  if (result.success) return result.data;
  const fields = result.error.issues.flatMap((issue) => ('keys' in issue ? issue.keys : issue.path));
  throw new AuthError(400, 'validation_failed', `Invalid value for: ${fields.join(', ') || 'the request'}`);
};

export const readSession = async (c: Context, accounts: Accounts): Promise<Session> => {
  const token = bearerToken(c.req.raw.headers);
  if (!token) throw new AuthError(401, 'no_authorization', 'This endpoint requires a valid Bearer token');
  // Waits for the whole request: whoever holds its end back could still change the account after they were signed out.
  await c.req.text();
  return accounts.requireSession(token);
};

export const secondFactorNeeded = () => new AuthError(403, 'insufficient_aal', 'AAL2 session is required');

/** For changes of the account: whoever still owes the second factor may only know a stolen password. */
export const readFullSession = async (c: Context, accounts: Accounts): Promise<Session> => {
  const session = await readSession(c, accounts);
  if (session.owesSecondFactor) throw secondFactorNeeded();
  return session;
};

export type PasswordCheck = ReturnType<typeof makePasswordCheck>;

export const makePasswordCheck = (services: Services) => {
  const pairTries = makePace(
    'passwords for one account, one network or device',
    PASSWORD_TRIES_PER_ACCOUNT_AND_ADDRESS,
    ANOTHER_TRY_PER_ACCOUNT_AND_ADDRESS_MS,
  );
  const laterSessionsTries = makePace(
    'passwords for one account, sessions that began late',
    PASSWORD_TRIES_OF_LATER_SESSIONS,
    ANOTHER_TRY_OF_LATER_SESSIONS_MS,
  );
  const accountTries = makePace(
    'passwords for one account, all strangers',
    PASSWORD_TRIES_PER_ACCOUNT,
    ANOTHER_TRY_PER_ACCOUNT_MS,
  );
  const hurried = makePace(
    'passwords that go first, one network',
    HURRIED_PASSWORDS_PER_ADDRESS,
    ANOTHER_HURRIED_PASSWORD_MS,
  );
  const networksAtWork = networksAtWorkOf(services.store);

  /**
   * The kinds take turns. So the guesses of a thousand networks, which soon are all of the last kind, hold nobody up who
   * comes from elsewhere, or who has colleagues at work beside them. Whether there is such an account makes no
   * difference: the time that an answer takes must not tell.
   */
  const placeOf = (network: string, device: string | undefined): Waiting => {
    if (device) return { key: device, kind: 'sign-in on a known device' };
    if (networksAtWork.has(network)) return { key: network, kind: 'sign-in beside colleagues' };
    if (hurried.waitOf(network)) return { key: network, kind: 'sign-in after others' };
    hurried.count(network);
    return { key: network, kind: 'sign-in', isNext: true };
  };

  const ofAddress = makePace('passwords, one network', PASSWORDS_AT_ONCE_PER_ADDRESS, ANOTHER_PASSWORD_MS, {
    isKeyTold: true,
  });

  /**
   * The rate limiter counts an attempt before the password is compared, which is slow: else parallel attempts would
   * exceed the limit. A correct password gives the attempt back.
   *
   * `session` is set for whoever is in the account already, and confirms a change: they never wait for strangers, and a
   * thief who is in, too, doesn't use up the tries of the owner.
   */
  return async (
    c: Context,
    account: Account | undefined,
    contact: string,
    password: string,
    session?: Session,
  ): Promise<boolean> => {
    const { network, device: knownDevice } = strangerOf(c, services, account);
    const device = session?.sessionId ?? knownDevice;
    // A new password has tries of its own: it is set for people who have guessed too often.
    const guessed = `${contact} ${account?.password_hash ?? ''}`;
    const ofAll: Counts = device ? [] : [[accountTries, guessed]];
    const counts: Counts =
      session && !services.accounts.isEarlySession(session)
        ? [[laterSessionsTries, guessed]]
        : [[pairTries, `${device ?? network} ${guessed}`], ...ofAll];
    const wait = takeEach(counts);
    if (wait) throw new TooManyTries(wait, 'over_request_rate_limit');
    const place = { ...placeOf(network, device), signal: c.req.raw.signal };
    const compare = (waiting: Waiting) => services.accounts.hasPassword(account, password, waiting);
    const isCrowded = !device && ofAddress.take(network) > 0;
    // Each contact has turns of its own: how long one waits would else tell whether another has an account.
    const crowded = { ...place, key: `${network} in a crowd ${contact}` };
    const isRight = isCrowded
      ? await inCrowd(
          Boolean(account?.password_hash),
          () => compare(crowded),
          () => waitAsIfCompared(crowded),
        )
      : await compare(place);
    if (isRight) giveBackEach(counts);
    return Boolean(isRight);
  };
};
