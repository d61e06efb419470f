/*
 * Tests the scoring from end to end: rows are written to the database of a test server, `scoreDue`
 * runs, and the stored review is compared. `score` does this for one described account, and the
 * tables of cases feed it. All tests share one server, so what earlier ones wrote is still there
 * for later ones. Times hang on the fixed `NOW`, except in the last test, where the restarted
 * server goes by the real clock. That test also changes the tables themselves, so it belongs at
 * the end.
 */
import { randomUUID } from 'node:crypto';
import { setImmediate } from 'node:timers/promises';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { timedId } from '@quorvelane/domain/timedId';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { clinicOpeningsOf } from '../onboarding/clinicOpenings.ts';
import { forgetSteps } from '../test/forgetSteps.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';
import { signUpGateOf } from './gate.ts';
import { reviewsOf } from './reviews.ts';
import { scoreDue } from './scoreAccounts.ts';
import { siblingsOf } from './siblingsOf.ts';
import { signUpsOf } from './signUps.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
  // Who is refused at the door is never scored.
  signUpGateOf(server.services.store).setMode('shadow');
});
afterAll(() => server.stop());

/**
 * Handed to `scoreDue` as the present, so that ages are exact: `hoursAgo: 50` is 50 hours on
 * whatever day the tests run.
 */
const NOW = Date.parse('2026-03-20T12:00:00Z');
const iso = (time: number) => new Date(time).toISOString();

type Row = Partial<StoredRow<TableName>> & Record<string, unknown>;
type Account = {
  email?: string;
  phone?: string;
  hoursAgo?: number;
  browser?: string;
  /** How many others come from the same address, a minute apart. */
  others?: number;
  /** How many of them are banned. */
  banned?: number;
  /**
   * Without a country it lies in SY, and without `secondsAfter` it opens two minutes after the
   * sign-up.
   */
  clinic?: { name: string; country?: string; city?: string; secondsAfter?: number };
  /** Names, `every` so many seconds. */
  patients?: readonly string[];
  every?: number;
  /**
   * Laid over every patient, after the fields that `score` fills in, so it wins over them.
   */
  patient?: Row;
  /**
   * Gives the patients the label by which `readContent` tells contacts taken over from a phone
   * from typed ones.
   */
  isImported?: boolean;
  amounts?: readonly number[];
  appointments?: number;
  invites?: { count: number; status: string; invited_name?: string };
  gigabytes?: number;
  profile?: { first_name: string; last_name: string };
};

/**
 * Puts `id` last, so that a row without one gets the new id that is returned. Both times are `NOW`
 * unless the row brings its own.
 */
const write = (table: TableName, row: Row) => {
  const id = String(row.id ?? randomUUID());
  server.services.rows.write(table, { created_at: iso(NOW), updated_at: iso(NOW), ...row, id } as never);
  return id;
};

const signUp = (contact: { email?: string; phone?: string }, address: string, browser: string, at: number) => {
  const { accounts, store } = server.services;
  const { id } = accounts.addAccount({ ...contact, confirmed: true }, { address, browser });
  // `addAccount` is given no time, so the sign-up is moved to the wanted one afterwards.
  store.sqlite.prepare('update sign_ups set created_at = ? where account_id = ?').run(iso(at), id);
  return id;
};

/**
 * Raised only when `score` has to make up an email. An account that brings its own email therefore
 * gets the network address of the account before it.
 */
let addresses = 0;

/** Opens an account that did all this, and gives what its score says. */
const score = async (account: Account) => {
  const { rows, store } = server.services;
  const { email = `sami.haddad${++addresses}@clinic.test`, phone, hoursAgo = 1, others = 0, banned = 0 } = account;
  // The neighbours get the same browser as the account, so `others` raises the signals for a
  // shared browser as well as those for a shared address.
  const { clinic, patients = [], every = 300, amounts = [], invites, profile, browser = randomUUID() } = account;
  const address = `198.51.100.${addresses}`;
  const at = NOW - hoursAgo * HOUR_MS;
  const userId = store.transaction(() => {
    const userId = signUp({ email, phone }, address, browser, at);
    // They follow at 1, 2, 3 minutes and so on. Of 30 neighbours, no more than ten can thus lie
    // within `BURST_MS` of the account.
    for (let index = 1; index <= others; index++) {
      const other = signUp({ email: `${randomUUID()}@clinic.test` }, address, browser, at + index * MINUTE_MS);
      // Without a due time the neighbours aren't scored along with the account.
      signUpsOf(store).setDue(other, null);
      if (index <= banned) write('user_bans', { user_id: other });
    }
    // The names are laid over the profile that is found. Without such a row they would be left out
    // silently.
    const [known] = rows.find('user_profiles', { user_id: userId });
    if (known && profile) rows.write('user_profiles', { ...known, ...profile });
    signUpsOf(store).setDue(userId, new Date(NOW));
    // Everything below hangs on an organization: patients, prices, invitations or files of an
    // account without a clinic are ignored.
    if (!clinic) return userId;
    const { name, country = 'SY', city, secondsAfter = 120 } = clinic;
    const organization_id = write('organizations', { name, country, city });
    const opened_at = iso(at + secondsAfter * 1000);
    // `readFacts` finds an account's clinics by their openings. With the association alone, this
    // clinic would count as somebody else's and the account as employed there.
    clinicOpeningsOf(store).add({ organization_id, onboarded_by: userId, created_by: userId, opened_at });
    write('user_organization_associations', { organization_id, user_id: userId, roles: '["owner"]' });
    const patient_profile_label_id =
      account.isImported &&
      write('patient_profile_labels', { organization_id, created_by_system_for_purpose: 'contact_import' });
    const ids = patients.map((text, index) => {
      // What follows the first space is the last name. A single word leaves it empty, and `nameOf`
      // then skips it.
      const [first_name, ...rest] = text.split(' ');
      const created = at + index * every * 1000;
      // Both times must be the same for a burst to show: `readContent` takes the smaller of the
      // busiest minutes by `created_at` and by `updated_at`.
      const times = { created_at: iso(created), updated_at: iso(created) };
      // The id is made from the patient's own time but from a random UUID, as `sampleOf` picks
      // patients by the last eight characters.
      const row = {
        id: timedId(randomUUID(), created),
        organization_id,
        first_name,
        last_name: rest.join(' '),
        ...times,
        ...account.patient,
      };
      const patient_profile_id = write('patient_profiles', row);
      if (patient_profile_label_id)
        write('patient_profile_label_associations', { patient_profile_id, patient_profile_label_id });
      return patient_profile_id;
    });
    // All prices belong to the first patient, so a case with `amounts` needs patients too. With
    // more than 150 of them, that one might not be in the sample.
    for (const amount of amounts) write('treatments', { patient_profile_id: ids[0], amount, currency: 'USD' });
    // One a day from `NOW` on, so the number of appointments is also the number of different days.
    for (let day = 0; day < (account.appointments ?? 0); day++)
      write('patient_appointments', { patient_profile_id: ids[0], starts_at: iso(NOW + day * DAY_MS) });
    // `count` says how many rows to write and is no part of a row, so it is blanked after the
    // spread.
    for (let index = 0; index < (invites?.count ?? 0); index++)
      write('user_organization_invites', { organization_id, inviter_user_id: userId, ...invites, count: undefined });
    if (account.gigabytes) write('files', { organization_id, size_bytes: account.gigabytes * 1e9 });
    return userId;
  });
  await scoreDue(server.services, new Date(NOW), new AbortController().signal);
  const review = reviewsOf(store).find(userId);
  if (!review) throw new Error('Not scored');
  // Sorted, so that the cases needn't know in which order signals are raised.
  return { userId, ...review, ids: review.signals.map(({ id }) => id).sort() };
};

const PEOPLE = ['سامر حدّاد', 'هالة منصور', 'كرم العلي', 'رنا إسماعيل', 'يوسف ديب', 'سلاف حسن', 'بشار عيسى', 'مها نجّار'];
/**
 * Each must be nonsense to `isNonsense`. In "asdkjh" four of the five pairs are unusual (sd, dk,
 * kj, jh), where two pairs and a share of 0.3 suffice.
 */
const NONSENSE = ['asdkjh', 'qwezxc', 'ضصثقفغ', 'vbnmgf', 'zxmcnv', 'شسضصثق'];
const clinic = { name: 'عيادة الشفاء' };
/**
 * Goes round the list until there are enough: 16 of the eight `PEOPLE` are each of them twice.
 */
const repeat = (names: readonly string[], count: number) =>
  Array.from({ length: count }, (_, index) => names[index % names.length] as string);

// The list of signals must match exactly, so a new signal that fires for one of these accounts
// fails here. Some cases rest on numbers. Of 160 sensible and 640 nonsense patients, 150 are
// sampled: the first 150 entered would all be sensible, while a random choice has about 120
// nonsense ones. The twelve numbered test patients lose their digits before they are compared, so
// eleven count as repeated. The 24 patients entered one second apart all fall within one minute.
it.each<[what: string, Account, signals: string[]]>([
  ['an address of one use', { email: 'sami@mailinator.com' }, ['disposable_email_domain']],
  ['keys hit at random', { email: 'asdkjhq@mail.test' }, ['email_local_part_typed']],
  ['a hidden address from Apple', { email: 'dpdcnf87nuxq@privaterelay.appleid.com' }, []],
  ['a fixed line', { phone: '963112234567' }, ['phone_not_mobile']],
  ['a mobile from abroad', { phone: '905321234567', clinic }, ['country_disagreement', 'phone_verified']],
  ['many from one place', { others: 4 }, ['ip_velocity', 'shared_user_agent', 'signup_burst']],
  ['a banned neighbour', { others: 1, banned: 1 }, ['ip_shared_with_banned']],
  ['a clinic in no time', { clinic: { ...clinic, secondsAfter: 4 } }, ['fast_onboarding']],
  ['a name without letters', { clinic: { name: '0944' } }, ['org_name_structural']],
  ['one letter held down', { clinic: { name: 'عيادددددة' } }, ['org_name_structural']],
  ['a nonsense clinic', { clinic: { name: 'asdkjh clinic' } }, ['org_name_gibberish']],
  ['letters of elsewhere', { clinic: { name: 'Стоматология' } }, ['org_name_script_incoherent']],
  ['nonsense patients', { clinic, patients: NONSENSE }, ['patient_names_gibberish']],
  [
    'nonsense after many sensible patients',
    { clinic, patients: [...repeat(PEOPLE, 160), ...repeat(NONSENSE, 640)] },
    ['patient_names_gibberish', 'patients_degenerate'],
  ],
  ['one patient again and again', { clinic, patients: repeat(['تجربة 1', 'تجربة 2'], 12) }, ['patients_degenerate']],
  [
    'patients of the future',
    { clinic, patients: PEOPLE, patient: { date_of_birth: '2199-01-01' } },
    ['impossible_dates'],
  ],
  [
    'patients by the second',
    { clinic, patients: repeat(PEOPLE, 16).concat(PEOPLE.map((name) => `${name} الأحمد`)), every: 1 },
    ['patient_creation_burst'],
  ],
  ['made-up prices', { clinic, patients: PEOPLE, amounts: [777_777, 12_345, 99_999] }, ['amount_digit_pattern']],
  [
    'a price out of all proportion',
    { clinic, patients: PEOPLE, amounts: [20, 25, 30, 40, 50, 90_000] },
    ['amount_above_org_median'],
  ],
  ['advertisements', { clinic: { name: 'Win at casino-777.xyz' } }, ['spam_text_in_content']],
  [
    'advertisements by invitation',
    { clinic, invites: { count: 1, status: 'pending', invited_name: 'https://casino.test' } },
    ['spam_text_in_content'],
  ],
  ['invitations to everybody', { clinic, invites: { count: 20, status: 'pending' } }, ['invite_fanout']],
  ['a store for files', { clinic, gigabytes: 3 }, ['storage_abuse']],
  ['an empty clinic', { clinic, hoursAgo: 50 }, ['zero_content']],
  ['no clinic', { hoursAgo: 50 }, ['zero_content']],
  [
    'all that a clinic does',
    {
      phone: '963944700199',
      clinic: { ...clinic, city: 'حمص' },
      profile: { first_name: 'سامي', last_name: 'حدّاد' },
      patients: PEOPLE,
      appointments: 5,
    },
    ['appointments_spread', 'phone_verified', 'profile_complete'],
  ],
])('raises the right signals for %s', async (_, account, signals) => {
  const { ids, band } = await score(account);
  expect(ids).toEqual([...signals].sort());
  // One sign alone accuses nobody.
  expect(band).toBe('low');
});

const CONTACTS = [
  'Abu Ali Sayara',
  'Dr Mhd Khr',
  '(بلا اسم)',
  'ماما',
  'أبو محمد كهربا',
  'Sami work',
  '0944',
  'Karam 2',
];

// These accounts may raise signals, but together they must not suffice for the list. The 300
// contacts without the import label are the hardest case: 150 are sampled, at least 142 of them
// repeat one of eight names, and their common moment is scaled up to 300 a minute. With the label
// none of them counts as typed, and these numbers are 0.
it.each<[who: string, Account]>([
  [
    'tries it out at a congress, with thirty others on one line',
    {
      others: 30,
      clinic: { name: 'Dr Mhd Khoury Dental' },
      patients: ['تجربة', 'test', 'test', 'مريض 1', 'asd'],
      every: 10,
    },
  ],
  [
    'brings the contacts of a phone',
    { clinic, patients: repeat(CONTACTS, 300), every: 0, isImported: true, hoursAgo: 60 },
  ],
  ['removed the label of an import', { clinic, patients: repeat(CONTACTS, 300), every: 0 }],
  [
    'signs up in a practice of eight under a Kurdish and an Armenian name',
    { others: 7, clinic: { name: 'Rojîn Xelîl & Nshan Topjian' }, patients: PEOPLE },
  ],
  ['signs up in a hospital where somebody was banned', { others: 30, banned: 1, clinic }],
  [
    'works abroad, with a clinic that has no patients yet',
    { phone: '905321234568', email: 'mhdkhr.dds@clinic.test', clinic: { name: 'Smile Dental Center' }, hoursAgo: 60 },
  ],
  [
    'invites a whole hospital from behind its line',
    { others: 12, clinic: { name: 'مشفى الأسد الجامعي' }, invites: { count: 40, status: 'pending' } },
  ],
])('leaves a dentist alone who %s', async (_, account) => {
  const { status, band } = await score(account);
  // `save` stores null as the status only for the band "low", so both are checked.
  expect([status, band]).toEqual([null, 'low']);
});

// Here no name gives the account away, only pace and number. The 24 patients of the second case
// come within 24 seconds, and without their digits they have eight names. The 120 neighbours are
// spread over two hours, so few of them fall into one burst.
it.each<[what: string, Account]>([
  ['a program opens in a row', { others: 5, clinic: { name: 'Smile Dental 12', secondsAfter: 2 } }],
  [
    'a program fills, each time from another address',
    {
      clinic: { name: 'Smile Dental', secondsAfter: 3 },
      patients: PEOPLE.flatMap((name) => [1, 2, 3].map((n) => `${name} ${n}`)),
      every: 1,
    },
  ],
  ['somebody opens all day long from one address', { others: 120 }],
  [
    'was made to send advertisements',
    { clinic, invites: { count: 30, status: 'pending', invited_name: 'https://casino.test' } },
  ],
])('lists an account that %s, however sensible the names', async (_, account) => {
  const { status } = await score(account);
  expect(status).toBe('pending');
});

it('links the last of many accounts to those that are still to be decided on', async () => {
  const { services } = server;
  const signUps = signUpsOf(services.store);
  // The first 205 neighbours are banned, which leaves only numbers 206 to 209. They must still be
  // found behind so many others at the same address.
  const { userId } = await score({ others: 209, banned: 205 });
  const first = signUps.find(userId);
  if (!first) throw new Error('Gone');
  // Looks from three hours after `NOW`, one hour around. The account signed up an hour before
  // `NOW` and the last neighbour 209 minutes later, at 2:29 after `NOW`, so only the end of the
  // row is in reach.
  const last = signUps.near('address', { ...first, created_at: iso(NOW + 3 * HOUR_MS) }, HOUR_MS)[0] ?? '';
  expect(siblingsOf(services, last)).toHaveLength(3);
});

it('puts an account on the list when grave signs meet, and leaves it there when they are gone', async () => {
  const { services } = server;
  const { rows, store } = services;
  const { userId, status, band, signals, headline } = await score({
    others: 4,
    clinic: { name: 'asdkjh clinic' },
    patients: repeat(NONSENSE, 40),
    every: 1,
  });
  expect([status, band]).toEqual(['pending', 'high']);
  const names = signals.find(({ id }) => id === 'patient_names_gibberish');
  // The evidence says "40 of 40" in Arabic digits: with 40 patients the sample is the whole
  // clinic.
  expect(names).toMatchObject({ detail: { sampleWithheld: true }, evidence: expect.stringContaining('٤٠ من ٤٠') });
  expect(headline).toContain(names?.evidence);
  // No patient's name may get into the stored signals. The clinic's own name may, and it contains
  // the first of these words, so it is taken out before the search.
  for (const name of NONSENSE) expect(JSON.stringify(signals).replace('asdkjh clinic', '')).not.toContain(name);

  const [opening] = clinicOpeningsOf(store).since(userId, '');
  // Takes away the nonsense patients and the nonsense name of the clinic, so that the next score
  // has far less to go on.
  store.transaction(() => {
    const id = opening?.organization_id ?? '';
    for (const patient of rows.find('patient_profiles', { organization_id: id }))
      rows.remove('patient_profiles', patient.id);
    rows.write('organizations', { id, name: 'عيادة الشفاء' });
  });
  // Nothing sets a due time here: the first scoring must itself have planned the next one.
  await scoreDue(services, new Date(NOW + 6 * HOUR_MS), new AbortController().signal);
  // The band follows the new score, while the status stays, since `save` only fills in a status
  // that is null.
  expect(reviewsOf(store).find(userId)).toMatchObject({ status: 'pending', band: 'low', trigger: 't2' });
});

it('holds up nobody while it looks at a clinic of 30,000 patients', async () => {
  const { store } = server.services;
  const { userId } = await score({ clinic });
  const [opening] = clinicOpeningsOf(store).since(userId, '');
  const organizationId = opening?.organization_id ?? '';
  const numbers = 'with recursive numbers (n) as (select 1 union all select n + 1 from numbers where n < 30000)';
  // Plain SQL writes the 30,000 rows in one statement. Their random ids also end at random, as the
  // sampling needs.
  store.transaction(() => {
    store.sqlite
      .prepare(`
        insert into patient_profiles (id, organization_id, first_name, last_name, created_at, updated_at)
        ${numbers} select lower(hex(randomblob(16))), ?, 'سامر', 'حدّاد', ?, ? from numbers
      `)
      .run(organizationId, iso(NOW), iso(NOW));
    // One treatment for each patient, at 50 to 149 dollars. The last part of this test needs these
    // prices.
    store.sqlite
      .prepare(`
        insert into treatments (id, patient_profile_id, amount, currency)
        select lower(hex(randomblob(16))), id, 50 + abs(random()) % 100, 'USD' from patient_profiles
        where organization_id = ?
      `)
      .run(organizationId);
  });

  // The account was already scored when its clinic was empty, so it is made due again.
  signUpsOf(store).setDue(userId, new Date(NOW));
  let isDone = false;
  // Not awaited yet, because the loop below has to measure while the scoring runs.
  const scoring = scoreDue(server.services, new Date(NOW + 48 * HOUR_MS), new AbortController().signal).then(() => {
    isDone = true;
  });
  // The processor's time: other work on a busy machine must not count.
  let longest = 0;
  // Each round lets the event loop turn once and takes the processor time spent meanwhile, from
  // microseconds to milliseconds. The longest round shows the longest piece of work done without a
  // pause.
  for (let before = process.cpuUsage(); !isDone; before = process.cpuUsage()) {
    await setImmediate();
    const { user, system } = process.cpuUsage(before);
    longest = Math.max(longest, (user + system) / 1000);
  }
  await scoring;
  // All patients were created at the same moment. The 150 sampled ones are scaled up to the
  // clinic, which is counted to 5,000 at most: 150 × 5,000 / 150 = 5,000 a minute.
  expect(
    reviewsOf(store)
      .find(userId)
      ?.signals.map(({ id }) => id),
  ).toContain('patient_creation_burst');
  expect(longest).toBeLessThan(60);

  // Two a minute, for days: they are taken over from paper.
  store.sqlite
    .prepare(`
      update patient_profiles set created_at = strftime('%Y-%m-%dT%H:%M:%SZ', ?, (-30 * (abs(random()) % 30000)) || ' seconds')
      where organization_id = ?
    `)
    .run(iso(NOW), organizationId);
  await scoreDue(server.services, new Date(NOW + 96 * HOUR_MS), new AbortController().signal);
  // The burst is gone although `updated_at` is still the same for all, because the smaller of the
  // two busiest minutes counts. What remains is that all patients have one name.
  expect(reviewsOf(store).find(userId)).toMatchObject({ trigger: 'sweep', signals: [{ id: 'patients_degenerate' }] });

  // What treatments cost is known by now.
  const { ids } = await score({ clinic, patients: PEOPLE, amounts: [100, 120, 90_000] });
  // The 30,000 prices written above are what 90,000 is compared with, so this part can't stand
  // before them or alone.
  expect(ids).toEqual(['amount_above_platform_p999']);
});

it('catches up with what came due while the server was off, also in a database from before the scores', async () => {
  const { sqlite } = server.services.store;
  // Uses the real clock, by which the server scores after its restart. Without dots and what
  // follows the "+", this email and the next lead to one mailbox; address and browser differ, so
  // nothing else links the two accounts.
  const userId = signUp({ email: 'rana.first+2@gmail.com' }, '192.0.2.1', 'a browser', Date.now() - HOUR_MS);
  signUp({ email: 'ranafirst@gmail.com' }, '192.0.2.2', 'another', Date.now() - HOUR_MS);
  // The indexes go first, because SQLite refuses to drop a column that an index uses.
  sqlite.exec(`
    drop index sign_ups_by_mailbox; drop index sign_ups_due;
    alter table sign_ups drop column mailbox; alter table sign_ups drop column due_at;
  `);
  await forgetSteps(server);
  // Both columns must be back and filled after this: the scoring needs the due time, and the
  // expected signal the mailbox.
  await server.restart();
  const read = () => reviewsOf(server.services.store).find(userId);
  // Polls, because `keepScores` looks for due accounts in the background and the restart doesn't
  // wait for the result.
  await expect.poll(read).toMatchObject({ trigger: 't1', signals: [{ id: 'normalized_email_collision' }] });
});
