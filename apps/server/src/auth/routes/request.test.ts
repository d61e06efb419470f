import { setTimeout } from 'node:timers/promises';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { makeVisitors } from '../../test/makeVisitors.ts';
import { startTestServer, type TestServer } from '../../test/startTestServer.ts';

const TO_COMPARE_MS = 450;

/** As slow as the real one on a busy server, and nobody's password. */
vi.mock('node:crypto', async (importOriginal) => {
  const crypto = await importOriginal<typeof import('node:crypto')>();
  const scrypt = (
    _password: string,
    _salt: Buffer,
    length: number,
    _options: object,
    done: (...key: unknown[]) => void,
  ) => void setTimeout(TO_COMPARE_MS).then(() => done(null, crypto.randomBytes(length)));
  return { ...crypto, scrypt };
});

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

it('answers guesses at the password of somebody and of nobody after the same time, also when many wait', async () => {
  const post = makeVisitors(server);
  const people = await Promise.all(['a', 'b', 'c', 'd'].map(() => server.makePerson({ password: 'correct horse' })));
  const [probed, ...others] = people.map(({ email }) => email);
  const guess = async (email = '') => {
    const start = performance.now();
    const { status } = await post('203.0.113.9', '/token?grant_type=password', { email, password: 'guess' });
    expect(status).toBe(400);
    return performance.now() - start;
  };
  // Beyond the first thirty of a network, passwords are only compared for those who have one.
  const before = Array.from({ length: 30 }, (_, index) => guess(`${index}@clinic.test`));
  const crowd = others.flatMap((email) => Array.from({ length: 8 }, () => guess(email)));
  const [somebody, nobody] = await Promise.all([guess(probed), guess('nobody@clinic.test')]);
  expect(somebody).toBeGreaterThan(6000);
  // One of them has their turn after the other.
  expect(Math.abs(somebody - nobody)).toBeLessThan(3 * TO_COMPARE_MS);
  await Promise.all([...before, ...crowd]);
});
