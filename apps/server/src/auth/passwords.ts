import { randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';
import { MIN_PASSWORD_LENGTH } from '@quorvelane/domain/textLimits';
import { AuthError } from './AuthError.ts';

const deriveKey = promisify<string, Buffer, number, ScryptOptions, Buffer>(scrypt);

const KEY_BYTES = 32;
// scrypt: about 32 MB and a third of a second for each password, in a thread of its own.
const COST = { N: 2 ** 15, r: 8, p: 3 };
type Cost = typeof COST;

// Node has four threads, which also check everybody's access tokens and read files: one is left for that.
const MOST_AT_ONCE = 3;
let running = 0;
const waiting: (() => void)[] = [];

const derive = async (password: string, salt: Buffer, cost: Cost): Promise<Buffer> => {
  if (running < MOST_AT_ONCE) running++;
  else await new Promise<void>((begin) => waiting.push(begin));
  try {
    const options = { ...cost, maxmem: 256 * cost.N * cost.r };
    return await deriveKey(password.normalize('NFKC'), salt, KEY_BYTES, options);
  } finally {
    const next = waiting.shift();
    if (next) next();
    else running--;
  }
};

/** The text kept for a password; it names its own cost, so that the cost can rise later. */
export const hashPassword = async (password: string): Promise<string> => {
  if (password.length < MIN_PASSWORD_LENGTH) {
    throw new AuthError(422, 'weak_password', `Password should be at least ${MIN_PASSWORD_LENGTH} characters.`, {
      weak_password: { reasons: ['length'] },
    });
  }
  const salt = randomBytes(16);
  const key = await derive(password, salt, COST);
  return JSON.stringify({ cost: COST, salt: salt.toString('base64'), key: key.toString('base64') });
};

/** Takes the same time for an account without a password, or for no account: nobody learns which accounts exist. */
export const passwordMatches = async (password: string, hash: string | null | undefined): Promise<boolean> => {
  if (!hash) {
    await derive(password, randomBytes(16), COST);
    return false;
  }
  const { cost, salt, key } = JSON.parse(hash) as { cost: Cost; salt: string; key: string };
  return timingSafeEqual(await derive(password, Buffer.from(salt, 'base64'), cost), Buffer.from(key, 'base64'));
};
