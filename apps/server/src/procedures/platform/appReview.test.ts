/*
 * Checks on a real set that a password change, once allowed, is carried through for all accounts
 * of the slot and its password returned, even if the operator loses their roles midway.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { setPlatformRoles } from '../../operators/platformGrants.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import { makeOperator } from '../../test/makeOperator.ts';
import { makeAuthClient, startTestServer, type TestServer } from '../../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

it('changes the password of all accounts and tells it, though the operator is dismissed after the first', async () => {
  const operator = await makeOperator(server);
  const { appReview } = operator.api.platform;
  const wish = { label: 'الإصدار 7.1', store: 'ios', slotCount: 1 } as const;
  const { setId } = await appReview.createSet.mutate({ ...wish, markets: ['sa'] });
  const readSet = () => appReview.get.query({ setId });
  // The set is not ready when createSet answers, so its status is asked for until the work is
  // done.
  await vi.waitFor(async () => expect((await readSet()).status).toBe('succeeded'), { timeout: 20_000 });
  const emails = (await readSet()).slots.flatMap(({ personas }) => personas.map(({ email }) => email));
  // With a single account nothing would be left to change after the dismissal, and the test would
  // prove nothing.
  expect(emails.length).toBeGreaterThan(1);

  const { accounts, store } = server.services;
  // Taken before the spy replaces it; otherwise the mock would call itself.
  const { setPassword } = accounts;
  vi.spyOn(accounts, 'setPassword').mockImplementation(async (...details) => {
    await setPassword(...details);
    setPlatformRoles(server.services, operator.userId, []);
  });
  const { password, failed } = await appReview.rotatePassword.mutate({ setId, slot: 1 });
  expect(failed).toEqual([]);
  for (const email of emails) {
    // A real sign-in shows that the returned password is the one in force.
    expect((await makeAuthClient(server.url).signInWithPassword({ email, password })).error).toBeNull();
  }
  expect(platformHistoryOf(store).about(setId)[0]).toMatchObject({ action: 'appReview.rotatePassword' });
});
