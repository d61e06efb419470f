import { expect, it, vi } from 'vitest';
import { openStore, type Store } from '../store/store.ts';
import { makeOperator, showFactor } from '../test/makeOperator.ts';
import { makeAuthClient, startTestServer } from '../test/startTestServer.ts';
import { removeSecondFactors } from './removeSecondFactors.ts';

it('lets somebody in beside the running server who has lost their second factor, and nobody who waited for that', async () => {
  const server = await startTestServer();
  const password = 'correct horse';
  const person = await server.makePerson({ password });
  const other = await server.makePerson();
  for (const one of [person, other]) await showFactor(server, one);
  const credentials = { email: person.email, password };
  const thief = makeAuthClient(server.url);
  await thief.signInWithPassword(credentials);
  const beside = <T>(work: (store: Store) => T): T => {
    const store = openStore(server.dataDir);
    try {
      return work(store);
    } finally {
      store.close();
    }
  };

  expect(() => beside((store) => removeSecondFactors(store, person.email.slice(1)))).toThrow('Nobody has an account');
  expect((await person.auth.getUser()).error).toBeNull();
  expect(beside((store) => removeSecondFactors(store, person.email.toUpperCase()))).toBe(1);
  for (const auth of [person.auth, thief]) expect((await auth.refreshSession()).error?.code).toBe('session_revoked');
  expect(server.services.outbox.list()).toMatchObject([
    { to: person.email, text: expect.stringContaining('أُزيل التحقق بخطوتين') },
  ]);

  const again = makeAuthClient(server.url);
  await again.signInWithPassword(credentials);
  expect((await again.updateUser({ data: { seen: true } })).error).toBeNull();
  expect((await other.auth.getUser()).data.user?.factors).toHaveLength(1);
  expect(() => beside((store) => removeSecondFactors(store, person.email))).toThrow('has no second factor');
  await server.stop();
});

it('says what opens the console now, if the account runs the service', async () => {
  const server = await startTestServer();
  const doctor = await server.makePerson();
  await showFactor(server, doctor);
  const operator = await makeOperator(server);
  const said = vi.spyOn(console, 'log').mockReturnValue();
  vi.stubEnv('DATA_DIR', server.dataDir);
  const commandFor = async ({ email }: typeof doctor) => {
    vi.resetModules();
    process.argv = ['node', 'command', email];
    await import('./removeSecondFactorsCommand.ts');
    return said.mock.calls.splice(0).join(' ');
  };
  expect(await commandFor(doctor)).not.toContain('console');
  expect(await commandFor(operator)).toContain("its password alone opens the operators' console");
  await server.stop();
});
