/*
 * Tests backups against a running server: what a copy contains, who may fetch it, when scheduled
 * copies are made and when files are deleted. Most steps go through the members' API clients,
 * while the schedule and the tidying are called directly with a chosen time. Results are checked
 * in three places: the backup records, the downloaded archive, and the files in the data folder or
 * the test Drive.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { DAY_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import { describe as describeTable, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import { strFromU8, unzipSync } from 'fflate';
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { emptyClinic } from '../auth/deletion/emptyClinic.ts';
import { totpCode } from '../auth/secondFactors/totp.ts';
import { clinicOf } from '../store/clinicOf.ts';
import { applyChange } from '../sync/applyChange.ts';
import { forgetSteps } from '../test/forgetSteps.ts';
import { makeFilledClinic } from '../test/makeFilledClinic.ts';
import { startTestServer, type TestMember, type TestServer } from '../test/startTestServer.ts';
import { backupSettingsOf } from './backupSettings.ts';
import { copiesInWork } from './copiesInWork.ts';
import { makeDueBackups } from './keepBackups.ts';
import { makeBackup } from './makeBackup.ts';
import { clinicsWithLateFiles, provideFile } from './provideFile.ts';
import { tidyBackups } from './tidyBackups.ts';
import { GUIDE_NAME } from './writeGuide.ts';

/**
 * One server and its store serve all the tests, so each test makes clinics of its own. The test
 * Drives are told apart by subject alone, and some subjects occur in several tests; whoever adds a
 * test that compares a subject's whole list of files should choose the subject with this in mind.
 */
let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());
afterEach(() => void vi.useRealTimers());

/**
 * Passed as the current time to the functions that accept one, so days can go by without changing
 * the clock.
 */
const daysAhead = (days: number) => new Date(Date.now() + days * DAY_MS);

/** As spreadsheets read it: a field in quotation marks may hold commas and line breaks. */
const readCsv = (text: string) => {
  // Starts with one empty record, which the first field is pushed into; a further one is opened
  // after each line break outside quotation marks.
  const records: string[][] = [[]];
  // Each match is one field with what ends it: a comma, a line break or the end of the text. For
  // example, `"a ""b"", c",d` followed by a line break gives the two fields `a "b", c` and `d`.
  for (const [, quoted, plain, end] of text.matchAll(/(?:"((?:[^"]|"")*)"|([^",\r\n]*))(,|\r\n|$)/g)) {
    records.at(-1)?.push(quoted?.replaceAll('""', '"') ?? plain ?? '');
    if (end === '\r\n') records.push([]);
  }
  // After the final line break the pattern matches once more, at the very end, and leaves a record
  // with one empty field. Dropping it is right only because the text ends with a line break;
  // otherwise the last real record would be lost.
  return records.slice(0, -1);
};

/**
 * Downloads an archive and returns its tables by file name, each as records with the column names
 * first. The guide is taken out beforehand, since the checks for tables do not apply to it.
 */
const fetchCopy = async (url: string) => {
  const response = await fetch(url);
  expect(response.headers.get('content-disposition')).toMatch(/^attachment/);
  const { [GUIDE_NAME]: guide, ...tables } = unzipSync(new Uint8Array(await response.arrayBuffer()));
  const files = Object.entries(tables);
  // Links in the guide need the percent-encoded form of a file's Arabic name.
  expect(strFromU8(guide as Uint8Array)).toContain(encodeURIComponent('العيادات.csv'));
  return new Map(
    files.map(([name, content]) => {
      // These bytes are the UTF-8 byte order mark, by which spreadsheet programs recognise the
      // encoding. It is removed below, since it would otherwise stick to the first column's name
      // and that column could not be found.
      expect([...content.slice(0, 3)]).toEqual([0xef, 0xbb, 0xbf]);
      return [name, readCsv(strFromU8(content).replace('\ufeff', ''))];
    }),
  );
};

/**
 * Newest first, so index 0 is the latest copy in the tests below. Comparing the times as text
 * works because ISO times sort in the order of time.
 */
const copiesOf = (organizationId: string) =>
  server.services.rows
    .find('backup_records', { organization_id: organizationId })
    .sort((one, other) => String(other.created_at).localeCompare(String(one.created_at)));

const redirectUrl = 'http://localhost:8081/settings/backups';
/**
 * Links a Drive by choosing a test identity on the consent page. The redirect is not followed: its
 * target is the application's own address, and the test needs only the header that names it.
 */
const connect = async ({ api }: TestMember, organizationId: string, subject: string) => {
  const { url } = await api.scheduledExport.getConnectUrl.query({ organizationId, redirectUrl });
  const body = new URLSearchParams({ subject });
  const answer = await fetch(url, { method: 'POST', body, redirect: 'manual' });
  expect(answer.headers.get('location')).toBe(redirectUrl);
};
/**
 * Collects the file ids from the links on the test Drive's page. They are comparable with the ids
 * of backup records, as the tests below rely on.
 */
const driveFilesOf = async (subject: string) => {
  const page = await (await fetch(`${server.url}/google-drive`)).text();
  return [...page.matchAll(new RegExp(`/google-drive/${subject}/([\\w-]+)`, 'g'))].map(([, id]) => id);
};

// The second filled clinic exists only to supply rows that must not turn up in the first one's
// copy.
it('holds every row of the clinic once, and nothing of others', async () => {
  const { members, organizationId } = await makeFilledClinic(server);
  await makeFilledClinic(server);
  const { store, rows } = server.services;
  // The note holds quotation marks, a comma and a line break, all of which need quoting in CSV.
  // The first name begins like a formula and must come out with an apostrophe before it, so that a
  // spreadsheet shows it as text.
  const patient = { organization_id: organizationId, first_name: '=cmd()', note: 'قال: "نعم"، ثم,\r\nلا' };
  store.transaction(() => rows.write('patient_profiles', { id: 'quoted', ...patient }));

  const { downloadUrl = '' } = await members.owner.api.scheduledExport.run.mutate({
    organizationId,
    destination: 'download',
  });
  const files = await fetchCopy(downloadUrl);
  const patients = files.get('المرضى.csv') ?? [];
  const column = (name: string) => patients[0]?.indexOf(name) ?? -1;
  const quoted = patients.find(([id]) => id === 'quoted');
  expect(quoted?.[column('note')]).toBe(patient.note);
  expect(quoted?.[column('first_name')]).toBe("'=cmd()");

  const isOwn = (table: TableName) => (row: object) =>
    clinicOf(rows.read, table, row as Record<string, unknown>) === organizationId;
  for (const table of syncedTableNames) {
    // The copy itself was not there yet.
    const isCounted = table !== 'backup_records' && describeTable(table).read !== 'user';
    // Whose a row is gets decided by `clinicOf`, not by a column, because not every table names
    // its clinic itself.
    const own = isCounted ? rows.find(table, {}).filter(isOwn(table)) : [];
    if (own.length === 0) continue;
    // The first record holds the column names and is skipped. Both lists of ids are sorted but not
    // made unique, so a row copied twice fails the comparison just as a lost one does.
    const [, ...copied] = files.get(`${getTableNameLabel(table)}.csv`) ?? [];
    expect(copied.map(([id]) => id).sort(), table).toEqual(own.map(({ id }) => id).sort());
  }
  expect(files.get('دعوات الأعضاء.csv')?.[0]).not.toContain('code');
  expect([...files.keys()].filter((name) => name.includes('التقاويم'))).toEqual([]);
  const [names, ...colleagues] = files.get('الملفّات الشخصيّة للمستخدمين.csv') ?? [];
  // A set, since what counts here is which users are told of, not how many records each has:
  // exactly the members of this clinic.
  const told = new Set(colleagues.map((record) => record[names?.indexOf('user_id') ?? -1]));
  expect([...told].sort()).toEqual(
    Object.values(members)
      .map(({ userId }) => userId)
      .sort(),
  );
  // One record per file is its column names, so files with 3 and 5 records count as 2 + 4 = 6
  // rows.
  const written = [...files.values()].reduce((sum, records) => sum + records.length - 1, 0);
  expect(copiesOf(organizationId)[0]).toMatchObject({ table_count: files.size, total_rows: written });
});

// Each name has a rival or a trap: a translation and another clinic's wording for the treatment, a
// patient of another clinic, and a payment without a wallet.
it('adds names beside ids, but none from another clinic', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
  const other = await server.makeClinic({ owner: ['owner'] });
  const { store, rows } = server.services;
  const ofClinic = { organization_id: organizationId };
  const ofOther = { organization_id: other.organizationId };
  const service = { treatment_type_id: 'filling' };
  const payment = { ...ofClinic, kind: 'paid_by_patient_to_organization', currency: 'SYP', treatment_id: 'treated' };
  store.transaction(() => {
    const [profile] = rows.find('user_profiles', { user_id: members.rana.userId });
    // The spread comes after `id`, so an existing profile keeps its own id, and 'rana' serves only
    // if there was none.
    rows.write('user_profiles', { id: 'rana', ...profile, user_id: members.rana.userId, first_name: 'رنا' });
    rows.write('patient_profiles', { id: 'samer', ...ofClinic, first_name: '=سامر', last_name: 'الخطيب' });
    rows.write('patient_profiles', { id: 'foreign', ...ofOther, first_name: 'ليلى' });
    rows.write('treatment_types', { id: 'filling', name: 'Filling' });
    rows.write('treatment_types_translations', { id: 'translated', ...service, locale: 'ar_SY', name: 'حشوة' });
    for (const [id, clinic, name] of [
      ['foreign', ofOther, 'حشوة الآخرين'],
      ['own', ofClinic, 'حشوة ضوئية'],
    ] as const) {
      rows.write('treatment_type_organization_customizations', { id, ...clinic, ...service, name });
    }
    const doctor = { assigned_organization_member_id: members.rana.memberId };
    rows.write('treatments', { id: 'treated', ...service, ...doctor, patient_profile_id: 'samer' });
    rows.write('wallets', { id: 'safe', ...ofClinic, name: 'الخزنة' });
    rows.write('default_wallet_names', { id: 'drawer', ...ofClinic, currency: 'USD', name: 'الدرج' });
    rows.write('transactions', { id: 'to-safe', ...payment, wallet_id: 'safe', patient_profile_id: 'samer' });
    // This payment names no wallet, so the clinic's own name for its default USD wallet is
    // expected, although the amount is in SYP. Its patient belongs to the other clinic and must
    // stay without a name.
    const inDollars = { preferred_display_currency: 'USD', patient_profile_id: 'foreign' };
    rows.write('transactions', { id: 'to-drawer', ...payment, ...inDollars });
  });
  const order = { organizationId, destination: 'download' } as const;
  const { downloadUrl = '' } = await members.rana.api.scheduledExport.run.mutate(order);
  const files = await fetchCopy(downloadUrl);
  // Returns the filled cells of a record in columns ending in `_name`, in the order of the
  // columns. Empty ones are left out, so a name that could not be given shortens the list.
  const named = (file: string, id: string) => {
    const [columns = [], ...records] = files.get(file) ?? [];
    const record = records.find((cells) => cells[0] === id);
    return columns.flatMap((column, index) => (column.endsWith('_name') && record?.[index] ? [record[index]] : []));
  };
  // The apostrophe is needed for joined names too. The clinic's own wording wins over the
  // translation and the plain 'Filling', and the doctor's name is reached from the treatment
  // through the membership to the user's profile.
  expect(named('المعالجات.csv', 'treated')).toEqual(["'=سامر الخطيب", 'حشوة ضوئية', 'رنا']);
  expect(named('المعاملات المالية.csv', 'to-safe')).toEqual(["'=سامر الخطيب", 'حشوة ضوئية', 'الخزنة']);
  expect(named('المعاملات المالية.csv', 'to-drawer')).toEqual(['حشوة ضوئية', 'الدرج']);
  expect(named('أعضاء الفريق الطبي.csv', members.rana.memberId)).toEqual(['رنا']);
});

it('gives copies to nobody else, and to nobody who lost the right or has signed out', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'], ali: ['admin'], sami: ['doctor'] });
  const other = await server.makeClinic({ owner: ['owner'] });
  const { services } = server;
  const backupId = await makeBackup(services, {
    organizationId,
    destination: 'supabase_storage',
    trigger: 'manual',
  });
  // Turns a refusal into a plain object including its message, so that two refusals can be
  // compared as a whole.
  const ask = ({ api }: TestMember, asked: { organizationId: string; backupId: string }) =>
    api.scheduledExport.download.mutate(asked).catch((error) => ({ ...error.data, message: error.message }));

  expect(await ask(members.sami, { organizationId, backupId })).toMatchObject({ code: 'FORBIDDEN' });
  // An existing copy of another clinic and an id that never existed must give equal answers, or
  // the answer would reveal which ids exist.
  const foreign = await ask(other.members.owner, { organizationId: other.organizationId, backupId });
  expect(foreign).toMatchObject({ code: 'NOT_FOUND' });
  expect(foreign).toEqual(
    await ask(other.members.owner, { organizationId: other.organizationId, backupId: 'never-was' }),
  );

  const { url } = await ask(members.rana, { organizationId, backupId });
  // Ranges let an interrupted download go on. 'PK' are the first two characters of a zip archive.
  const part = await fetch(url, { headers: { range: 'bytes=0-1' } });
  expect([part.status, await part.text()]).toEqual([206, 'PK']);
  // The same address is fetched again after each change: it fails during the ban, works once the
  // ban is lifted, and fails when the membership is disabled. The right is thus judged at each
  // fetch, not only when the address is given out.
  services.store.transaction(() => services.rows.write('user_bans', { id: 'ban', user_id: members.rana.userId }));
  expect((await fetch(url)).status).toBe(404);
  services.store.transaction(() => services.rows.remove('user_bans', 'ban'));
  expect((await fetch(url)).status).toBe(200);
  const row = services.rows.read('user_organization_associations', members.rana.memberId);
  services.store.transaction(() =>
    applyChange(services, null, {
      table: 'user_organization_associations',
      id: members.rana.memberId,
      row: { ...row, disabled_at: new Date().toISOString() },
    }),
  );
  expect((await fetch(url)).status).toBe(404);

  const { owner } = other.members;
  const { downloadUrl = '' } = await owner.api.scheduledExport.run.mutate({
    organizationId: other.organizationId,
    destination: 'download',
  });
  expect((await fetch(downloadUrl)).status).toBe(200);
  // Here the account and the membership are untouched; ending the session alone must make the
  // address useless.
  await owner.auth.signOut();
  expect((await fetch(downloadUrl)).status).toBe(404);
});

it('asks whoever has a second factor to show it anew before any copy leaves', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
  const { auth, api } = members.rana;
  const { data: factor } = await auth.mfa.enroll({ factorType: 'totp' });
  // Used twice: the first call completes the enrolment, the later one renews a proof that has
  // become too old.
  const prove = async () => {
    const code = totpCode(factor?.totp.secret ?? '');
    expect((await auth.mfa.challengeAndVerify({ factorId: factor?.id ?? '', code })).error).toBeNull();
  };
  await prove();
  const { run, download, getConnectUrl, saveSettings, disconnect, settings } = api.scheduledExport;
  const wanted = { interval: 'one_hour', destination: 'google_drive' } as const;
  const retention = { policy: 'keep_all', count: 1, days: 1 } as const;
  await run.mutate({ organizationId, destination: 'download' });
  const backupId = copiesOf(organizationId)[0]?.id ?? '';

  // Without fake timers this replaces only the date, so network calls and timeouts go on as usual.
  // Eleven minutes are enough for the earlier proof to count as stale; `afterEach` brings back the
  // real clock.
  vi.setSystemTime(Date.now() + 11 * MINUTE_MS);
  // Starts all five calls at once and reduces each to 'done' or to its error code and reason, so
  // that one refused call does not hide the outcome of the others.
  const ask = () =>
    Promise.all(
      [
        run.mutate({ organizationId, destination: 'download' }),
        download.mutate({ organizationId, backupId }),
        getConnectUrl.query({ organizationId, redirectUrl }),
        saveSettings.mutate({ organizationId, ...wanted, retention }),
        disconnect.mutate({ organizationId }),
      ].map((call: Promise<unknown>) =>
        call.then(
          () => 'done',
          ({ data }) => [data.code, data.assuranceReason],
        ),
      ),
    );
  expect(await ask()).toEqual(Array(5).fill(['PRECONDITION_REQUIRED', 'mfa_stale']));
  // The refusals must come before any effect: there is still only the copy made while the proof
  // was fresh, and the schedule is not saved.
  expect(copiesOf(organizationId)).toHaveLength(1);
  expect(await settings.query({ organizationId })).toMatchObject({ interval: null });
  await prove();
  expect(await ask()).toEqual(Array(5).fill('done'));
});

it('copies a clinic whatever its name and time zone are', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
  const { store, rows } = server.services;
  // Has parts of a path, spaces and emoji, and takes 6 + 50 × 15 = 756 bytes in UTF-8, while
  // common file systems allow 255 for one name.
  const name = `../../${'عيادة 🦷'.repeat(50)}`;
  store.transaction(() => rows.write('organizations', { id: organizationId, name, timezone: 'Nowhere' }));
  await connect(members.rana, organizationId, 'google-yousef');
  await members.rana.api.scheduledExport.run.mutate({ organizationId, destination: 'google_drive' });
  expect(await driveFilesOf('google-yousef')).toEqual([copiesOf(organizationId)[0]?.id]);
});

it('makes one copy for all who ask meanwhile, also while the clinic is due for deletion', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
  const { store, rows } = server.services;
  const clinic = rows.read('organizations', organizationId);
  store.transaction(() =>
    rows.write('organizations', {
      ...clinic,
      id: organizationId,
      deletion_scheduled_for: daysAhead(3).toISOString(),
    }),
  );
  const { run, settings } = members.rana.api.scheduledExport;
  // Deliberately not awaited: the checks below need the copy to be still in work, and the poll
  // waits until it has begun.
  const first = run.mutate({ organizationId, destination: 'download' });
  await expect.poll(() => copiesInWork(store).isCopying(organizationId)).toBe(true);
  expect(await settings.query({ organizationId })).toMatchObject({ isCopying: true });
  // The record appears only when the copy has ended, so work in progress is known from
  // `copiesInWork` alone.
  expect(copiesOf(organizationId)).toEqual([]);
  // The second request arrives during the first and must share its copy, hence a single record
  // afterwards.
  await Promise.all([first, run.mutate({ organizationId, destination: 'download' })]);
  expect(copiesOf(organizationId)).toHaveLength(1);
  expect(await settings.query({ organizationId })).toMatchObject({ isCopying: false });
});

it('keeps as many scheduled copies as wanted in the Drive, one for each time that has come', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
  const { saveSettings, settings } = members.rana.api.scheduledExport;
  await connect(members.rana, organizationId, 'google-layla');
  // Connecting a Drive also makes it the destination, before any settings are saved.
  expect(await settings.query({ organizationId })).toMatchObject({
    destination: 'google_drive',
    drive: { address: 'layla@gmail.test', needsConsent: false },
  });
  const wanted = { organizationId, interval: 'one_day', destination: 'google_drive' } as const;
  const keep = (count: number) => saveSettings.mutate({ ...wanted, retention: { policy: 'count', count, days: 1 } });
  await expect(keep(0)).rejects.toMatchObject({ data: { code: 'BAD_REQUEST' } });
  await keep(3);

  const made: (string | undefined)[] = [];
  // At 1.5 only half a day has passed since the last copy; after the third day, the server is off for five.
  for (const [day, count] of [
    [1, 1],
    [1.5, 1],
    [2, 2],
    [3, 3],
    [8, 3],
  ] as const) {
    // Copying comes before tidying, as the surplus is judged with the new copy included.
    await makeDueBackups(server.services, daysAhead(day));
    await tidyBackups(server.services, daysAhead(day));
    expect(copiesOf(organizationId)).toHaveLength(count);
    made.push(copiesOf(organizationId)[0]?.id);
  }
  // With copies A to D, `made` is [A, A, B, C, D], because nothing new was made at 1.5. On day 8
  // the fourth copy pushes out A, and `slice(2)` leaves B, C and D. Had the five days off been
  // made up for one by one, B and C would be gone from the Drive as well.
  expect(copiesOf(organizationId).map(({ id }) => id)).not.toContain(made[0]);
  expect((await driveFilesOf('google-layla')).sort()).toEqual(made.slice(2).sort());
  const files = await fetchCopy(`${server.url}/google-drive/google-layla/${made.at(-1)}`);
  // The column names and the clinic's own row.
  expect(files.get('العيادات.csv')).toHaveLength(2);
});

it('deletes surplus copies only once a newer one is made, not as soon as fewer are wanted', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
  const { run, saveSettings } = members.rana.api.scheduledExport;
  await connect(members.rana, organizationId, 'google-layla');
  const copy = () => run.mutate({ organizationId, destination: 'google_drive' });
  await copy();
  await copy();
  const retention = { policy: 'count', count: 1, days: 1 } as const;
  // Two copies exist when the limit falls to one. Tidying right after this must leave both; only
  // the third copy makes the older two surplus.
  await saveSettings.mutate({ organizationId, interval: null, destination: 'google_drive', retention });
  await tidyBackups(server.services);
  expect(copiesOf(organizationId)).toHaveLength(2);
  await copy();
  await tidyBackups(server.services);
  expect(copiesOf(organizationId)).toHaveLength(1);
});

it('starts with settings from before it was known when they were saved', async () => {
  const { organizationId } = await server.makeClinic({ rana: ['owner'] });
  const settings = {
    interval: 'one_week',
    destination: 'google_drive',
    retention: { policy: 'count', count: 3, days: 30 },
  } as const;
  const { store } = server.services;
  backupSettingsOf(store).save(organizationId, settings);
  // Brings the table into the form it had without the time of saving, which the restart then has
  // to add while keeping the settings.
  store.sqlite.exec('alter table backup_settings drop column saved_at');
  await forgetSteps(server);
  await server.restart();
  // Taken from `server.services` again, since the restart comes between this and the save above.
  const renewed = backupSettingsOf(server.services.store);
  expect(renewed.read(organizationId)).toEqual(settings);
  // Old rows must receive a recent time, here within the last minute. An empty one would fail too,
  // because it parses to NaN.
  expect(Date.parse(renewed.savedAt(organizationId))).toBeGreaterThan(Date.now() - 60_000);
});

it('counts a copy as failed when the Drive takes no more, until somebody agrees anew', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
  const { run, settings } = members.rana.api.scheduledExport;
  const copy = () => run.mutate({ organizationId, destination: 'google_drive' });
  // Nothing is connected yet, so this is refused outright and leaves no record: the list of
  // statuses below has only the two later attempts.
  await expect(copy()).rejects.toMatchObject({ data: { isUserFacing: true } });
  await connect(members.rana, organizationId, 'google-yousef');
  expect(await copy()).toEqual({ success: true });
  await expect(copy()).rejects.toMatchObject({ data: { isUserFacing: true } });
  expect(copiesOf(organizationId).map(({ status }) => status)).toEqual(['failed', 'succeeded']);
  expect(await settings.query({ organizationId })).toMatchObject({ drive: { needsConsent: true } });

  // Renewed consent must clear the mark and let more than one further copy through.
  await connect(members.rana, organizationId, 'google-yousef');
  await copy();
  await copy();
  expect(await settings.query({ organizationId })).toMatchObject({ drive: { needsConsent: false } });
});

it('sends nothing to the Drive of somebody who lost the right', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'], ali: ['admin'] });
  const { services } = server;
  const override = { organization_id: organizationId, user_id: members.ali.userId, on: 'org_backups', action: 'read' };
  // With null as the row, the same change takes the override away again.
  const change = (row: object | null) =>
    services.store.transaction(() => applyChange(services, null, { table: 'permission_overrides', id: 'given', row }));
  change({ ...override, effect: 'allow' });
  await connect(members.ali, organizationId, 'google-owner');
  const { saveSettings, settings } = members.rana.api.scheduledExport;
  const retention = { policy: 'keep_all', count: 1, days: 1 } as const;
  await saveSettings.mutate({ organizationId, interval: 'one_hour', destination: 'google_drive', retention });
  // The right is withdrawn after the Drive was linked and the schedule saved, so it has to be
  // judged when the copy is made. The copy is not dropped: it goes to the server's storage as a
  // download, while the chosen destination stays as it was.
  change(null);
  await makeDueBackups(services, daysAhead(1));
  expect(copiesOf(organizationId)).toMatchObject([{ destination_type: 'supabase_storage', download_available: 1 }]);
  expect(await settings.query({ organizationId })).toMatchObject({ drive: null, destination: 'google_drive' });
  expect(await driveFilesOf('google-owner')).toEqual([]);
});

it('records a copy as failed that a restart has interrupted, and leaves no file of it', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'] });
  // The catch is attached at once, as the restart breaks this request before anyone awaits it, and
  // an unhandled rejection would fail the run.
  const lost = members.rana.api.scheduledExport.run
    .mutate({ organizationId, destination: 'download' })
    .catch(() => 'lost');
  // Restarting earlier could meet a server that has not begun the copy, and there would be nothing
  // to interrupt.
  await expect.poll(() => copiesInWork(server.services.store).isCopying(organizationId)).toBe(true);
  await server.restart();
  expect(await lost).toBe('lost');
  expect(copiesOf(organizationId)).toMatchObject([{ status: 'failed' }]);
  await tidyBackups(server.services);
  const [failed] = copiesOf(organizationId);
  // Searches for the id anywhere in the name, so that an unfinished file with another ending is
  // found too.
  expect(readdirSync(join(server.dataDir, 'backups')).filter((name) => name.includes(String(failed?.id)))).toEqual([]);
});

it('deletes a download after two days, and all files with their clinic', async () => {
  const { organizationId } = await server.makeClinic({ rana: ['owner'] });
  const { services } = server;
  const order = { organizationId, destination: 'supabase_storage' } as const;
  const download = await makeBackup(services, { ...order, trigger: 'manual' });
  const scheduled = await makeBackup(services, { ...order, trigger: 'automatic' });
  // Cutting off the four characters of `.zip` leaves the id of the copy.
  const files = () =>
    readdirSync(join(server.dataDir, 'backups')).filter((name) => [download, scheduled].includes(name.slice(0, -4)));
  // The times lie just before and just after the limit of two days. Only the manual copy falls
  // under it; its record stays and merely stops offering the download, while the automatic copy of
  // the same age is kept.
  await tidyBackups(services, daysAhead(1.9));
  expect(files()).toHaveLength(2);
  await tidyBackups(services, daysAhead(2.1));
  expect(files()).toEqual([`${scheduled}.zip`]);
  expect(services.rows.read('backup_records', download)).toMatchObject({ status: 'succeeded', download_available: 0 });

  await emptyClinic(services, organizationId, new AbortController().signal);
  services.store.transaction(() => services.rows.remove('organizations', organizationId));
  // No time is passed this time: the remaining file must go because its clinic is gone, not
  // because of its age.
  await tidyBackups(services);
  expect(files()).toEqual([]);
});

it("makes the file of the demonstration's copy when somebody wants it, and no file that was lost", async () => {
  const { services } = server;
  const { organizationId } = await server.makeClinic({ rana: ['owner'] });
  const backup = {
    status: 'succeeded',
    destination_type: 'supabase_storage',
    download_available: 1,
    total_rows: 24_000,
  };
  // Both records claim a download without having a file. Only the clinic entered here may have its
  // file made on demand, which also corrects the invented row count; for the other one the answer
  // is false.
  clinicsWithLateFiles(services.store).add('demo');
  services.store.transaction(() => {
    services.rows.write('organizations', { id: 'demo' });
    services.rows.write('backup_records', { ...backup, id: 'shown', organization_id: 'demo' });
    services.rows.write('backup_records', { ...backup, id: 'gone', organization_id: organizationId });
  });
  expect(await provideFile(services, 'demo', 'shown')).toBe(true);
  // The clinic and the copy itself.
  expect(services.rows.read('backup_records', 'shown')).toMatchObject({ total_rows: 2 });
  expect(await provideFile(services, organizationId, 'gone')).toBe(false);
});
