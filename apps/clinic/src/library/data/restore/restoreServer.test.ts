/*
 * Runs `restoreServer` against a hand-made database, connector and API client. One test follows
 * how rows that depend on each other get back to the server, the other when `hasServerAll` may say
 * yes. In both, the token names a start that differs from the stored one, 'first', so the server
 * counts as a new run.
 */
import { expect, it, vi } from 'vitest';
import { persistedUser$ } from '#/library/storage/persisted';
import { restoreServer } from './restoreServer';

type Sent = { rows: { id: string; value: { of?: string } }[] };

const server = vi.hoisted(() => ({ bringBack: vi.fn<(sent: Sent) => Promise<number[]>>() }));
vi.mock('../upload/createApiClient', () => ({
  createApiClient: () => ({
    sync: {
      findGap: { query: async () => 0 },
      bringBack: { mutate: server.bringBack },
      copiedAt: { query: async () => null },
    },
  }),
}));

it('sends refused rows again as long as more of them are taken', async () => {
  // Each row comes before the one it depends on, the worst order for the server: a round can take
  // just one more.
  const kept = [
    { id: 'payment', of: 'treatment' },
    { id: 'treatment', of: 'patient' },
    { id: 'patient' },
    { id: 'forbidden', of: 'nobody' },
  ].map(({ id, of }, index) => ({ table_name: 'any', id, data: JSON.stringify({ of }), operation: index + 1 }));
  const database = {
    currentStatus: {},
    get: async () => ({ last: kept.length }),
    getClientId: async () => 'this',
    execute: async () => {},
    getAll: async (sql: string, [after = 0]: number[] = []) => {
      if (sql.startsWith('SELECT DISTINCT')) return [{ table_name: 'any' }];
      // The bookkeeping tables are empty. Rows are given by operation, so asking after the last
      // one returns none.
      return /met_starts|ps_updated_rows|sent_deletions/.test(sql)
        ? []
        : kept.filter(({ operation }) => operation > after);
    },
  };
  const taken = new Set<string>();
  server.bringBack.mockImplementation(async ({ rows }) =>
    rows.flatMap(({ id, value }, index) => {
      // Refuses a row by its index as long as the one it refers to has not been taken.
      if (value.of && !taken.has(value.of)) return [index];
      taken.add(id);
      return [];
    }),
  );
  const connector = {
    client: { auth: { getSession: async () => ({ data: { session: null } }) } },
    // The middle part of the token carries the start, as base64 of JSON.
    fetchCredentials: async () => ({ token: `x.${btoa(JSON.stringify({ start: 'second' }))}.x` }),
  };
  persistedUser$<string[]>('layan', 'serverStarts', []).set(['first']);
  await restoreServer(connector as never, database as never, 'layan').fetchCredentials();
  expect([...taken]).toEqual(['patient', 'treatment', 'payment']);
  // Rounds one to three take the patient, the treatment and the payment. The fourth takes nothing,
  // as 'forbidden' refers to a row that doesn't exist, and so it is the last.
  expect(server.bringBack).toHaveBeenCalledTimes(4);
});

it('says that a server has everything once it has the rows back, and has told which photos it lacks', async () => {
  let token = { start: 'restored', banned: false };
  const database = {
    currentStatus: {} as { lastSyncedAt?: Date },
    get: async () => ({ last: 1 }),
    getClientId: async () => 'this',
    execute: async () => {},
    getAll: async () => [],
  };
  const connector = {
    client: { auth: { getSession: async () => ({ data: { session: null } }) } },
    // Reads `token` at each call, so that a later assignment changes the run.
    fetchCredentials: async () => ({ token: `x.${btoa(JSON.stringify(token))}.x` }),
  };
  persistedUser$<string[]>('sami', 'serverStarts', []).set(['first']);
  const { hasServerAll } = restoreServer(connector as never, database as never, 'sami');
  expect(await hasServerAll()).toBe(false);
  database.currentStatus.lastSyncedAt = new Date();
  expect(await hasServerAll()).toBe(true);

  // Banned, the device can't ask what a later run has.
  token = { start: 'later', banned: true };
  expect(await hasServerAll()).toBe(false);
});
