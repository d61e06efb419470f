import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { AuthError } from './AuthError.ts';

const MIN_LENGTH = 6;
const KEY_BYTES = 32;
// About 100 ms and 32 MB a try, off the event loop.
const COST = 2 ** 15;

const derive = (password: string, salt: Buffer, cost: number) =>
  new Promise<Buffer>((resolve, reject) => {
    const options = { N: cost, r: 8, p: 1, maxmem: 256 * cost * 8 };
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
  return [COST, salt.toString('base64url'), key.toString('base64url')].join('.');
};

/** Takes the same time for an account without a password, or for none: nobody learns which accounts exist. */
export const passwordMatches = async (password: string, hash: string | null | undefined): Promise<boolean> => {
  const [cost, salt, key] = hash?.split('.') ?? [];
  const expected = key ? Buffer.from(key, 'base64url') : randomBytes(KEY_BYTES);
  const actual = await derive(password, salt ? Buffer.from(salt, 'base64url') : randomBytes(16), Number(cost ?? COST));
  return timingSafeEqual(actual, expected);
};
