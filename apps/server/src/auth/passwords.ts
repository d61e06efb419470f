import { randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto';
import { setTimeout } from 'node:timers/promises';
import { promisify } from 'node:util';
import { DEFAULT_PASSWORD_MIN_LENGTH } from '@quorvelane/domain/textLimits';
import { makeTurns, TooManyWaiting, type Waiting } from '../limits/makeTurns.ts';
import { AuthError, TooManyTries } from './AuthError.ts';
import { isCommonPassword } from './isCommonPassword.ts';

const deriveKey = promisify<string, Buffer, number, ScryptOptions, Buffer>(scrypt);

const KEY_BYTES = 32;
// scrypt: about 32 MB and a third of a second for each password, in a thread of its own.
const COST = { N: 2 ** 15, r: 8, p: 3 };
type Cost = typeof COST;

/** As many as one network may try in five minutes: a clinic has 40 members, who all come at eight. */
const MOST_WAITING = 100;
const TRY_AGAIN_SECONDS = 30;

// Node has four threads, which also check everybody's access tokens and read files: one is left for that.
const takeTurn = makeTurns('passwords to compute', 3, MOST_WAITING);

const SERVER: Waiting = { key: 'server' };

const inTurn = async <T>(work: () => Promise<T>, waiting: Waiting): Promise<T> => {
  try {
    return await takeTurn(work, waiting);
  } catch (error) {
    throw error instanceof TooManyWaiting ? new TooManyTries(TRY_AGAIN_SECONDS, 'over_request_rate_limit') : error;
  }
};

/** How long the last one took. */
let lastMs = 0;

const derive = (password: string, salt: Buffer, cost: Cost, waiting: Waiting): Promise<Buffer> =>
  inTurn(async () => {
    const start = performance.now();
    const options = { ...cost, maxmem: 256 * cost.N * cost.r };
    const key = await deriveKey(password.normalize('NFKC'), salt, KEY_BYTES, options);
    lastMs = performance.now() - start;
    return key;
  }, waiting);

export const refuseWeak = (password: string): void => {
  if (password.length < DEFAULT_PASSWORD_MIN_LENGTH) {
    throw new AuthError(
      422,
      'weak_password',
      `Password should be at least ${DEFAULT_PASSWORD_MIN_LENGTH} characters.`,
      {
        weak_password: { reasons: ['length'] },
      },
    );
  }
  if (isCommonPassword(password)) {
    throw new AuthError(422, 'weak_password', 'Password is known to be weak and easy to guess.', {
      weak_password: { reasons: ['pwned'] },
    });
  }
};

/** The text kept for a password; it names its own cost, so that the cost can rise later. */
export const hashPassword = async (
  password: string,
  waiting = SERVER,
  salt: Buffer = randomBytes(16),
): Promise<string> => {
  refuseWeak(password);
  const key = await derive(password, salt, COST, waiting);
  return JSON.stringify({ cost: COST, salt: salt.toString('base64'), key: key.toString('base64') });
};

/** Takes the same time for an account without a password, or for no account: nobody learns which accounts exist. */
export const passwordMatches = async (
  password: string,
  hash: string | null | undefined,
  waiting = SERVER,
): Promise<boolean> => {
  if (!hash) {
    await derive(password, randomBytes(16), COST, waiting);
    return false;
  }
  const { cost, salt, key } = JSON.parse(hash) as { cost: Cost; salt: string; key: string };
  const derived = await derive(password, Buffer.from(salt, 'base64'), cost, waiting);
  return timingSafeEqual(derived, Buffer.from(key, 'base64'));
};

/** Takes the same time as `passwordMatches`, but computes nothing, and holds up nobody. */
export const waitAsIfCompared = (waiting: Waiting): Promise<undefined> =>
  inTurn(() => setTimeout(lastMs, undefined), { ...waiting, isIdle: true });
