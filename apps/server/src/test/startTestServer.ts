import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setImmediate, setTimeout } from 'node:timers/promises';
import { AuthClient, type GoTrueClient } from '@supabase/auth-js';
import { createTRPCClient, httpBatchLink } from '@trpc/client';
import superjson from 'superjson';
import { completeOnboarding } from '../onboarding/completeOnboarding.ts';
import { resolveRights } from '../rights/resolveRights.ts';
import type { AppRouter } from '../router.ts';
import { type RunningServer, type ServerOptions, startServer } from '../startServer.ts';
import { skipDiskWaits } from './skipDiskWaits.ts';

export const makeAuthClient = (url: string): GoTrueClient => {
  const stored = new Map<string, string>();
  return new AuthClient({
    url: `${url}/auth/v1`,
    autoRefreshToken: false,
    storage: {
      getItem: (key: string) => stored.get(key) ?? null,
      setItem: (key: string, value: string) => void stored.set(key, value),
      removeItem: (key: string) => void stored.delete(key),
    },
  });
};

export const makeApiClient = (url: string, auth?: GoTrueClient) =>
  createTRPCClient<AppRouter>({
    links: [
      httpBatchLink({
        url: `${url}/trpc`,
        transformer: superjson,
        maxItems: 10,
        headers: async () => {
          const token = (await auth?.getSession())?.data.session?.access_token;
          return token ? { authorization: `Bearer ${token}` } : {};
        },
      }),
    ],
  });

export type TestPerson = {
  userId: string;
  email: string;
  /** The stock client, signed in. */
  auth: GoTrueClient;
  api: ReturnType<typeof makeApiClient>;
  accessToken(): Promise<string>;
};

export type TestMember = TestPerson & { memberId: string };

/**
 * A server of its own in a new folder, on a free port.
 *
 *     const server = await startTestServer();
 *     const clinic = await server.makeClinic({ rana: ['owner'], sami: ['doctor'] });
 *     await clinic.members.sami.api.sync.upload.mutate(...);
 *     await server.stop();
 */
export const startTestServer = async (options: Partial<ServerOptions> = {}) => {
  const dataDir = mkdtempSync(join(tmpdir(), 'quorvelane-'));
  const server: RunningServer = await startServer({ dataDir, port: 0, withoutRates: true, ...options });
  skipDiskWaits(server);

  /** Signed in without the slow comparison of a password; pass one to sign in with it again. */
  const makePerson = async ({ password }: { password?: string } = {}): Promise<TestPerson> => {
    const { accounts } = server.services;
    const email = `${randomUUID()}@clinic.test`;
    const account = await accounts.createAccount({ email, password, confirmed: true });
    const auth = makeAuthClient(server.url);
    const { data, error } = await auth.setSession(await accounts.startSession(account, 'password'));
    if (error || !data.session) throw error ?? new Error('No session');
    return {
      userId: account.id,
      email,
      auth,
      api: makeApiClient(server.url, auth),
      accessToken: async () => (await auth.getSession()).data.session?.access_token ?? '',
    };
  };

  const makeClinic = async <Name extends string>(roles: Record<Name, string[]>) => {
    const names = Object.keys(roles) as Name[];
    const people = await Promise.all(names.map(() => makePerson()));
    const organizationId = randomUUID();
    const { store, rows } = server.services;
    const at = new Date().toISOString();
    const times = { created_at: at, updated_at: at };
    const members = store.transaction(() => {
      rows.write('organizations', { id: organizationId, name: 'عيادة الاختبار', country: 'SY', ...times });
      return names.map((name, index): [Name, TestMember] => {
        const person = people[index] as TestPerson;
        const memberId = randomUUID();
        rows.write('user_organization_associations', {
          id: memberId,
          user_id: person.userId,
          organization_id: organizationId,
          roles: JSON.stringify(roles[name]),
          ...times,
        });
        resolveRights(rows, person.userId, organizationId);
        completeOnboarding(server.services, person.userId);
        return [name, { ...person, memberId }];
      });
    });
    return { organizationId, members: Object.fromEntries(members) as Record<Name, TestMember> };
  };

  /** The one-time code that was last sent to an address or number, as on the page /outbox. */
  const readCode = (to: string): string => {
    const message = server.services.outbox.list().find((sent) => sent.to === to);
    if (!message?.code) throw new Error(`No code was sent to ${to}`);
    return message.code;
  };

  return {
    url: server.url,
    dataDir,
    readCode,
    get services() {
      return server.services;
    },
    /** The only way to be offline: a browser's own switch does not reach the sync stream. `restart` ends it. */
    pause: server.stop,
    restart: async () => {
      await server.restart();
      // Clients of this process learn only now that their kept connections are closed.
      await setTimeout(10);
      // On a busy machine, the timer may fire before they hear of it.
      await setImmediate();
    },
    makePerson,
    makeClinic,
    stop: async () => {
      await server.stop();
      rmSync(dataDir, { recursive: true, force: true });
    },
  };
};

export type TestServer = Awaited<ReturnType<typeof startTestServer>>;
