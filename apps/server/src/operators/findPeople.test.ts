/*
 * Searches a test server that holds 20,000 generated accounts, set up once for the whole file.
 * Accounts go in by plain SQL, profiles through `rows.write`, which also keeps the folded names
 * that name searches read. The tests share this one database and depend on their order: what one
 * renames, removes or bans stays so for the next.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { shortestTimes } from '../test/shortestTimes.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';
import { findPeople, newestPeople, readPeople } from './findPeople.ts';

const ACCOUNTS = 20_000;
const FIRST_NAMES = ['سامر', 'رنا', 'أحمد', 'هدى', 'عمر', 'ليلى', 'خالد', 'نور'];
const LAST_NAMES = ['الخوري', 'حدّاد', 'الأتاسي', 'درويش', 'سالم', 'قبّاني', 'المصري'];

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
  const { store, rows } = server.services;
  const insert = store.sqlite.prepare('insert into accounts values (?, ?, null, ?, null, null, ?, ?)');
  store.transaction(() => {
    for (let index = 0; index < ACCOUNTS; index++) {
      const id = `user-${index}`;
      // One hour apart, so that no two accounts tie and the highest index is the newest.
      const at = new Date(Date.UTC(2024, 0, 1) + index * HOUR_MS).toISOString();
      // Stored without "+": index 77 becomes 963900000077, which the search below must reach from
      // each spelling.
      insert.run(id, `person${index}@clinic.test`, `9639${String(index).padStart(8, '0')}`, at, at);
      const first_name = FIRST_NAMES[index % FIRST_NAMES.length];
      // With 8 first and 7 last names, a pair repeats after 56 accounts, and each first name is
      // given to 2,500 of them.
      rows.write('user_profiles', { id, user_id: id, first_name, last_name: LAST_NAMES[index % LAST_NAMES.length] });
    }
  });
});
afterAll(() => server.stop());

/**
 * The profile's id is the account's, as in the setup, so this replaces the profile of an existing
 * account.
 */
const introduce = (id: string, first_name: string | null, last_name: string | null = null) => {
  const { store, rows } = server.services;
  store.transaction(() => rows.write('user_profiles', { id, user_id: id, first_name, last_name }));
};
const search = (term: string, byName = true) =>
  findPeople(server.services.store, term, { byName }).map(({ userId }) => userId);

it('finds a name however it is typed, and only the name that holds now', () => {
  introduce('user-5', 'آلاءُ', 'إبراهيم ١٠٠%');
  // Words may stand in any order, and "%" is matched as a plain character, which this name
  // contains.
  for (const term of ['الاء', 'ابراهيم آلاء', '  آلاء   ابراهـيم ', 'إبْراهيم', '\u200eالاء\u200f', '100', '%']) {
    expect(search(term), term).toEqual(['user-5']);
  }
  expect(search('الاء', false)).toEqual([]);
  introduce('user-5', 'لمياء');
  expect(search('الاء')).toEqual([]);
  expect(search('لميـاء')).toEqual(['user-5']);
  server.services.store.transaction(() => server.services.rows.remove('user_profiles', 'user-5'));
  expect(search('لمياء')).toEqual([]);
});

// The one name with "%" is gone since the test above. In the last term, a single word that no name
// holds rules out everybody.
it.each(['%', '_', "' or 1=1 --", '\u064b', '*', '  ', 'سامر %'])('lists nobody for %j', (term) => {
  expect(search(term)).toEqual([]);
});

it('finds an address or a number only as a whole, also for whoever may not search by name', () => {
  for (const term of ['Person77@Clinic.test ', '+963 900 000 077', '0900000077', '00963900000077']) {
    expect(search(term, false), term).toEqual(['user-77']);
  }
  for (const term of ['person77', '@clinic.test', '90000007']) expect(search(term), term).toEqual([]);
});

it('answers with the newest few hundred, and with what a list shows of them', async () => {
  const { accounts, rows, store } = server.services;
  const people = newestPeople(store);
  expect(people).toHaveLength(300);
  expect(people[0]).toEqual({
    userId: `user-${ACCOUNTS - 1}`,
    firstName: FIRST_NAMES[(ACCOUNTS - 1) % FIRST_NAMES.length],
    lastName: LAST_NAMES[(ACCOUNTS - 1) % LAST_NAMES.length],
    email: `person${ACCOUNTS - 1}@clinic.test`,
    phone: '+963900019999',
    createdAt: expect.any(Date),
    lastActivityAt: null,
    isBanned: false,
  });
  // Far more accounts bear this name; the list is cut at its limit.
  expect(search('سامر')).toHaveLength(300);

  const person = await server.makePerson();
  const seen = () => readPeople(store, [person.userId])[0]?.lastActivityAt?.getTime() ?? 0;
  expect(Date.now() - seen()).toBeLessThan(60_000);
  // Later than the session's renewal, so the expected time can only come from `seen_at`, which
  // counts in seconds.
  const later = Math.floor(Date.now() / 1000) + 500;
  store.sqlite.prepare('update sessions set seen_at = ? where account_id = ?').run(later, person.userId);
  // An ended session must still tell when its account was last active.
  accounts.endSessions(person.userId);
  store.transaction(() => rows.write('user_bans', { id: 'ban', user_id: person.userId }));
  expect(seen()).toBe(later * 1000);
  expect(readPeople(store, [person.userId, 'nobody'])).toMatchObject([{ phone: null, isBanned: true }]);
});

it('folds the names in a database that is older than their table', async () => {
  // The marker has to go with the names: while it stands, a restart folds nothing.
  server.services.store.sqlite.exec("delete from folded_names; delete from server_values where name = 'folded_names'");
  expect(search('حداد سامر')).toEqual([]);
  await server.restart();
  // user-8 is the first match: 8 % 8 picks the first name, 8 % 7 the last.
  expect(search('حداد سامر')).not.toEqual([]);
});

it.each([
  ['an address', 'person12345@clinic.test'],
  ['a number', '+963900012345'],
  ['a frequent name', 'سامر'],
  ['a rare one', 'سامر ابو ريشة'],
])('finds %s sooner than it could read the 20,000 accounts', async (_, term) => {
  // Both are timed in the same run, so the limit adapts to the machine.
  const { found, all } = await shortestTimes({
    found: () => search(term),
    all: () => server.services.store.sqlite.prepare('select * from accounts').all(),
  });
  expect(found).toBeLessThan(all);
});
