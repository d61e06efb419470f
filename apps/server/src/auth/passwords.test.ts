import { randomBytes } from 'node:crypto';
import { promisify } from 'node:util';
import { expect, it } from 'vitest';
import { hashPassword } from './passwords.ts';

it('leaves room for the work of everybody else while many passwords are set', async () => {
  const passwords = Array.from({ length: 4 }, () => hashPassword('correct horse').then(() => 'a password'));
  const other = promisify(randomBytes)(1).then(() => 'other work');
  expect(await Promise.race([...passwords, other])).toBe('other work');
});
