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
  const { email: probed } = await server.makePerson({ password: 'correct horse' });
  const guess = async (email: string, network = '203.0.113.9') => {
    const start = performance.now();
    const { status } = await post(network, '/token?grant_type=password', { email, password: 'guess' });
    expect(status).toBe(400);
    return performance.now() - start;
  };
  const guessThrice = async (email: string) => Math.max(...(await Promise.all([1, 2, 3].map(() => guess(email)))));
  // Beyond the first thirty of a network, passwords are only compared for those who have one.
  const before = Array.from({ length: 30 }, (_, index) => guess(`${index}@clinic.test`));
  const crowd = Array.from({ length: 84 }, (_, index) => guess(`${index}@other.test`, `10.0.0.${index % 12}`));
  const [somebody, nobody] = await Promise.all([guessThrice(probed), guessThrice('nobody@clinic.test')]);
  expect(somebody).toBeGreaterThan(6000);
  // Each of the other networks has a turn between two of theirs.
  expect(Math.abs(somebody - nobody)).toBeLessThan(3 * TO_COMPARE_MS);
  await Promise.all([...before, ...crowd]);
});
