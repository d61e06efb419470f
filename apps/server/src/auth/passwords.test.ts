/*
 * Checks that hashing leaves room for other work in Node's thread pool, and which passwords are
 * refused as too common.
 */
import { randomBytes } from 'node:crypto';
import { promisify } from 'node:util';
import { expect, it } from 'vitest';
import { hashPassword } from './passwords.ts';

it('leaves a thread for other work while many passwords are hashed', async () => {
  // Four hashes would fill Node's four default threads if all ran at once; `randomBytes` needs one
  // of them, too.
  const passwords = Array.from({ length: 4 }, () => hashPassword('correct horse').then(() => 'a password'));
  const other = promisify(randomBytes)(1).then(() => 'other work');
  expect(await Promise.race([...passwords, other])).toBe('other work');
});

// Length is checked first, so each of these must be long enough to get the reason `pwned`.
it.each([
  '123456',
  '٦٥٤٣٢١',
  '1234567890',
  'aaaaaa',
  '123123',
  '112233',
  'Password1',
  'admin123',
  'qwerty',
  'دكتور123',
])('refuses %s, which strangers try first', (password) =>
  expect(hashPassword(password)).rejects.toMatchObject({ fields: { weak_password: { reasons: ['pwned'] } } }),
);

it.each(['journey-1234', 'abcd1234', 'admire mountains', '19870412', 'رنا تحب الجبل'])('takes %s', async (password) => {
  expect(await hashPassword(password)).toContain('salt');
});
