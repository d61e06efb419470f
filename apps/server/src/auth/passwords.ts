import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { AuthError } from './AuthError.ts';

const MIN_LENGTH = 6;
const KEY_BYTES = 32;
// scrypt: about 32 MB and a third of a second for each password, in a thread of its own.
const COST = { N: 2 ** 15, r: 8, p: 3 };
type Cost = typeof COST;

const derive = (password: string, salt: Buffer, cost: Cost) =>
  new Promise<Buffer>((resolve, reject) => {
    const options = { ...cost, maxmem: 256 * cost.N * cost.r };
    scrypt(password.normalize('NFKC'), salt, KEY_BYTES, options, (error, key) =>
      error ? reject(error) : resolve(key),
    );
  });

/** The text kept for a password; it names its own cost, so that the cost can rise later. */
export const hashPassword = async (password: string): Promise<string> => {
  if (password.length < MIN_LENGTH) {
    throw new AuthError(422, 'weak_password', `Password should be at least ${MIN_LENGTH} characters.`, {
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
