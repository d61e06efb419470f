/*
 * Tests uploading and connecting from a test database up to a mocked API client. Most tests save
 * rows through SQLite, which the engine queues in `ps_crud`, then call `uploadData` or
 * `fetchCredentials` and compare what the server was given, what still waits and what was put
 * aside in `refused_changes`. Requests are packed, so helpers unpack them first. Database, session
 * and mock answers are renewed before each test; the upload limit is not, so the test that lowers
 * it also puts it back.
 */
import { gunzipSync } from 'node:zlib';
import { Schema } from '@powersync/common';
import type { UploadRequest, UploadResult } from '@quorvelane/domain/upload';
import { TRPCClientError } from '@trpc/client';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AppSchema } from '#/library/data/AppSchema';
import { isOfflineModeForced$ } from '#/library/session/offline';
import { authFailureSignal$ } from '#/library/session/state';
import { makeSession } from '#/library/session/testSession';
import { persistedUser$ } from '#/library/storage/persisted';
import { openTestDatabase } from '#test/openTestDatabase';
import { restoreServer } from '../restore/restoreServer';
import { adaptSqliteRecordForSupabaseUpload } from './adaptSqliteRecordForSupabaseUpload';
import { QuorvelaneAPIConnector } from './QuorvelaneAPIConnector';
import { createBuildRefusedChangesQuery } from './refusedChanges';

/**
 * Hoisted along with `vi.mock`, which runs before the imports: an ordinary constant might not be
 * initialised yet when the mocked module reads it.
 */
const server = vi.hoisted(() => ({
  upload: vi.fn<(packed: Uint8Array) => Promise<{ result: unknown }>>(),
  uploadTransactional: vi.fn<(packed: Uint8Array) => Promise<{ result: unknown }>>(),
  credentials: vi.fn(),
  bannedCredentials: vi.fn(),
  lateRefusals: vi.fn(),
  findGap: vi.fn(),
  bringBack: vi.fn<(given: { rows: { id: string }[] }) => Promise<number[]>>(),
  deleteAgain: vi.fn<(given: { saves: { row_id: string }[][] }) => Promise<number[]>>(),
  copiedAt: vi.fn(),
}));
vi.mock('./createApiClient', () => ({
  createApiClient: () => ({
    sync: {
      upload: { mutate: server.upload },
      uploadTransactional: { mutate: server.uploadTransactional },
      lateRefusals: { query: server.lateRefusals },
      findGap: { query: server.findGap },
      bringBack: { mutate: server.bringBack },
      deleteAgain: { mutate: server.deleteAgain },
      copiedAt: { query: server.copiedAt },
    },
    powersync: {
      credentials: { mutate: server.credentials },
      bannedCredentials: { mutate: server.bannedCredentials },
    },
  }),
}));

const limits = vi.hoisted(() => ({ MAX_UPLOAD_BYTES: Number.POSITIVE_INFINITY }));
vi.mock('@quorvelane/domain/upload', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  // A getter, so that the limit is read at each use and a test can change it after the modules
  // have been loaded.
  get MAX_UPLOAD_BYTES() {
    return limits.MAX_UPLOAD_BYTES;
  },
}));

const accepted: UploadResult = { status: 'success', refused: [] };
/**
 * The string is what tells these errors apart, and it is put in `data.code`, where tRPC carries
 * it. The numeric code stays the same whatever the string.
 */
const refusal = (code: string) =>
  new TRPCClientError(code, { result: { error: { message: code, code: -32001, data: { code } } } as never });

let database: Awaited<ReturnType<typeof openTestDatabase>>;
/**
 * Read by `getSession` at each call, so a test can change the session even after it has made a
 * connector. The same holds for `isTransactional`, which is passed as a function.
 */
let session = makeSession('rana') as ReturnType<typeof makeSession> | null;
let isTransactional = false;

/**
 * A connector remembers things between uploads, for example that the server has failed. Tests
 * about that keep one instance; others can make a new one for each upload.
 */
const makeConnector = () =>
  new QuorvelaneAPIConnector(
    'https://sync.test',
    { auth: { getSession: async () => ({ data: { session }, error: null }) as never } },
    adaptSqliteRecordForSupabaseUpload,
    () => isTransactional,
    'rana',
  );

/** The transactions of each request. */
const requests = () =>
  server.upload.mock.calls.map(([packed]) => {
    const { json }: { json: UploadRequest } = JSON.parse(gunzipSync(packed).toString());
    return json.transactions;
  });
/**
 * Counts transactions across all requests: `sent(1)` is the second transaction sent, whether it
 * shared a request with the first or had its own.
 */
const sent = (transaction = 0) => requests().flat()[transaction];
/**
 * Counts single changes, not transactions: an import of 2500 rows that waits would give 2500.
 */
const waiting = async () => (await database.powersync.getUploadQueueStats()).count;
/**
 * Each call is a transaction of its own, and the label serves as the row's id too, which lets the
 * tests recognise it in a request.
 */
const addLabel = (label: string) =>
  database.powersync.execute('INSERT INTO patient_profile_labels (id, label) VALUES (?, ?)', [label, label]);

beforeEach(async () => {
  database = await openTestDatabase();
  session = makeSession('rana');
  isTransactional = false;
  isOfflineModeForced$.set(false);
  // Must come before the default answer below, because it removes answers as well as recorded
  // calls, including one-time answers that an earlier test did not use up.
  vi.resetAllMocks();
  server.upload.mockResolvedValue({ result: accepted });
});
afterEach(() => database.powersync.close());

it('sends a transaction whole and in its order, and clears it from the queue', async () => {
  await database.powersync.writeTransaction(async (tx) => {
    await tx.execute('INSERT INTO patient_profiles (id, first_name) VALUES (?, ?)', ['p1', 'ليان']);
    await tx.execute('UPDATE patient_profiles SET first_name = ? WHERE id = ?', ['لينا', 'p1']);
    await tx.execute('DELETE FROM patient_profiles WHERE id = ?', ['p1']);
  });
  await makeConnector().uploadData(database.powersync);
  const { client_db_id, changes = [] } = sent() ?? {};
  expect(client_db_id).toBe(await database.powersync.getClientId());
  expect(changes.map(({ operation, id, row_id, value }) => [operation, id, row_id, value])).toEqual([
    ['insert', 'p1', 'p1', { first_name: 'ليان' }],
    ['update', 'p1', 'p1', { first_name: 'لينا' }],
    ['delete', 'p1', 'p1', undefined],
  ]);
  // Numbering starts at 1 in a new database, and each statement has its number. The row is gone in
  // the end, yet all three steps are sent rather than their net effect.
  expect(changes.map((change) => change.client_change_id)).toEqual([1, 2, 3]);
  expect(await waiting()).toBe(0);
});

it('sends an amount with its currency, whichever of them was changed, and neither with anything else', async () => {
  const { powersync } = database;
  await powersync.execute(
    "INSERT INTO treatments (id, amount, currency) VALUES ('t1', 100, 'USD'), ('t2', NULL, NULL)",
  );
  await powersync.execute("UPDATE treatments SET amount = 90 WHERE id = 't1'");
  await powersync.execute("UPDATE treatments SET currency = 'EUR' WHERE id = 't1'");
  await powersync.execute("UPDATE treatments SET notes = 'لون A2' WHERE id = 't1'");
  await powersync.execute("UPDATE treatments SET amount = 5 WHERE id = 't2'");
  await makeConnector().uploadData(powersync);
  // Transaction 0 is the insert, so the updates are 1 to 4. Changing the amount to 90 brings along
  // 'USD', and changing the currency to 'EUR' brings along the current amount, 90. The currency of
  // `t2` is null, so its 5 goes alone.
  expect([1, 2, 3, 4].map((call) => sent(call)?.changes[0]?.value)).toEqual([
    { amount: 90, currency: 'USD' },
    { amount: 90, currency: 'EUR' },
    { notes: 'لون A2' },
    { amount: 5 },
  ]);
});

it('sends both sides of a transfer between wallets when an amount of it was changed, and only then', async () => {
  const { powersync } = database;
  await powersync.execute(
    `INSERT INTO transactions (id, transfer_group_id, amount, currency)
     VALUES ('out', 't', 100, 'USD'), ('in', 't', 90, 'EUR'), ('paid', NULL, 5, 'USD')`,
  );
  // Writes the amount of all three rows, but only that of `in` really changes, from 90 to 95.
  // `out` is in the same transfer group, so its unchanged 100 USD is sent too; `paid` belongs to
  // no group and sends only its note.
  await powersync.execute(
    "UPDATE transactions SET notes = 'إيداع', amount = CASE id WHEN 'in' THEN 95 ELSE amount END",
  );
  await powersync.execute("UPDATE transactions SET notes = 'سحب'");
  await makeConnector().uploadData(powersync);
  const valuesOf = (call: number) =>
    Object.fromEntries((sent(call)?.changes ?? []).map(({ id, value }) => [id, value]));
  expect(valuesOf(1)).toEqual({
    out: { notes: 'إيداع', amount: 100, currency: 'USD' },
    in: { notes: 'إيداع', amount: 95, currency: 'EUR' },
    paid: { notes: 'إيداع' },
  });
  expect(valuesOf(2)).toEqual({ out: { notes: 'سحب' }, in: { notes: 'سحب' }, paid: { notes: 'سحب' } });
  // A colleague may have corrected it meanwhile.
  expect(sent(2)?.changes.find(({ id }) => id === 'paid')?.previous).toMatchObject({ amount: 5, currency: 'USD' });
});

it('tells which working hours the user knew and replaced', async () => {
  const { powersync } = database;
  const week = { organization_id: 'c1', day_of_week: 'friday', starts_at: '10:00:00', ends_at: '12:00:00' };
  await database.db
    .insertInto('organization_work_schedules')
    .values({ id: 'h1', ...week })
    .execute();
  // A deletion has no new value, so what the user saw in the row travels as `previous`. Without it
  // the server would learn only which row to delete, not which hours the user meant.
  await powersync.execute('DELETE FROM organization_work_schedules');
  await makeConnector().uploadData(powersync);
  expect(sent(1)?.changes).toMatchObject([{ operation: 'delete', id: 'h1', previous: week }]);
});

it("tells which answers of a patient's form the user knew, for the server to merge", async () => {
  const { powersync } = database;
  await powersync.execute("INSERT INTO filled_forms (id, status, response_json) VALUES ('f1', 'in_progress', '{}')");
  await powersync.execute('UPDATE filled_forms SET response_json = \'{"item":[]}\'');
  await makeConnector().uploadData(powersync);
  const [change] = sent(1)?.changes ?? [];
  expect(change).toMatchObject({ value: { response_json: '{"item":[]}' }, previous: { response_json: '{}' } });
});

/**
 * Three levels: requests, their transactions, the ids of their changes. `[[['a'], ['b']]]` is one
 * request with two transactions, `[[['a']], [['b']]]` is two requests with one each.
 */
const idsSent = () => requests().map((transactions) => transactions.map(({ changes }) => changes.map(({ id }) => id)));

/**
 * What parsing throws when an HTML page comes back instead of JSON. As the `cause` it
 * distinguishes an answer from something in between from a broken line, whose cause is a
 * `TypeError`.
 */
const page = new SyntaxError('Unexpected token <');
// The last entry of each case is what the next attempt sends. In the first two the connector has
// become careful and sends the first transaction alone, then the second. In the other two nothing
// speaks against the transactions themselves, so both go together again.
it.each([
  // The second may be what the server couldn't take.
  ['the server fails', refusal('INTERNAL_SERVER_ERROR'), [[['أ']], [['ب']]]],
  ['a filter answers', new TRPCClientError(page.message, { cause: page }), [[['أ']], [['ب']]]],
  ['the line breaks', new TRPCClientError('Failed to fetch', { cause: new TypeError() }), [[['أ'], ['ب']]]],
  ['the server is busy', refusal('TOO_MANY_REQUESTS'), [[['أ'], ['ب']]]],
])('stops when %s, keeps everything, and sends nothing twice when asked twice', async (_, failure, next) => {
  await addLabel('أ');
  await addLabel('ب');
  const connector = makeConnector();
  server.upload.mockRejectedValueOnce(failure);
  // Both calls are made before the first has settled, so the second joins the running upload: one
  // request is made, and its failure rejects both promises.
  const runs = [connector.uploadData(database.powersync), connector.uploadData(database.powersync)];
  expect((await Promise.allSettled(runs)).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  expect(server.upload).toHaveBeenCalledOnce();
  expect(await waiting()).toBe(2);

  await connector.uploadData(database.powersync);
  // The first request is the one that failed; only those after it show how the connector went on.
  expect(idsSent().slice(1)).toEqual(next);
  expect(await waiting()).toBe(0);
});

/** In one transaction, as an import of patients does it. */
const addLabels = (count: number) =>
  database.powersync.execute(
    `WITH RECURSIVE labels(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM labels WHERE n < ?)
     INSERT INTO patient_profile_labels (id, label) SELECT CAST(n AS TEXT), 'وسم ' || n FROM labels`,
    [count],
  );

it.each(['by the browser', 'by hand'])('sends thousands of changes as one transaction, packed %s', async (by) => {
  // Without the browser's `CompressionStream` the connector has to pack the request in another
  // way. `gunzipSync` in `requests` must be able to read either result.
  if (by === 'by hand') vi.stubGlobal('CompressionStream', undefined);
  await addLabels(2500);
  await addLabel('بعدها');
  await makeConnector().uploadData(database.powersync);
  vi.unstubAllGlobals();
  expect(sent(0)?.changes.map(({ id }) => id)).toEqual(Array.from({ length: 2500 }, (_, index) => `${index + 1}`));
  // The last row is checked for its value and number, too: 2500 rows in a new database take the
  // numbers 1 to 2500, so nothing was cut off or numbered anew on the way.
  expect(sent(0)?.changes.at(-1)).toMatchObject({ value: { label: 'وسم 2500' }, client_change_id: 2500 });
  expect(sent(1)?.changes).toMatchObject([{ id: 'بعدها' }]);
  expect(await waiting()).toBe(0);
});

it('keeps all of a refused import, also when the answer comes twice, and gives its reason once', async () => {
  await addLabels(2500);
  const refused = { client_change_ids: Array.from({ length: 2500 }, (_, index) => index + 1), code: 'forbidden' };
  server.upload.mockResolvedValueOnce({
    result: { status: 'success', refused: [{ ...refused, message: 'لا تملك الصلاحية.' }] },
  });
  // Makes the first run break off and leave the import in the queue. Refusals are stored before a
  // transaction is completed, so the second run meets changes that have already been put aside.
  const complete = vi.spyOn(database.powersync, 'getNextCrudTransaction').mockRejectedValueOnce(new Error('ended'));
  await expect(makeConnector().uploadData(database.powersync)).rejects.toThrow('ended');
  complete.mockRestore();
  // This time the answer names only change 2500. The 2499 others must stay from the first answer,
  // and 2500 must not be stored twice, which leaves 2500 rows.
  server.upload.mockResolvedValueOnce({
    result: {
      status: 'success',
      refused: [{ ...refused, client_change_ids: [2500], message: 'لا تملك الصلاحية.' }],
    },
  });
  await makeConnector().uploadData(database.powersync);
  const kept = await database.db.selectFrom('refused_changes').selectAll().execute();
  expect(kept).toHaveLength(2500);
  expect(kept.at(-1)).toMatchObject({ operation: 'insert' });
  // What the user is shown is gathered by reason: 2500 stored changes give one message.
  expect(await createBuildRefusedChangesQuery()(database.db).execute()).toMatchObject([
    { message: 'لا تملك الصلاحية.' },
  ]);
});

it('puts aside what no request can hold, and sends what was saved after it', async () => {
  limits.MAX_UPLOAD_BYTES = 1000;
  // The text has 4 × 25,000 = 100,000 letters and is the row's id as well, far beyond the limit of
  // 1000 set above.
  await addLabel('طويل'.repeat(25_000));
  await addLabel('بعده');
  await makeConnector().uploadData(database.powersync);
  limits.MAX_UPLOAD_BYTES = Number.POSITIVE_INFINITY;
  // The large change never reaches the server. If it stayed at the head of the queue instead, the
  // label after it could not be sent either, as the queue is worked off in order.
  expect(server.upload).toHaveBeenCalledOnce();
  expect(sent()?.changes).toMatchObject([{ id: 'بعده' }]);
  expect(await database.db.selectFrom('refused_changes').select('client_change_id').execute()).toHaveLength(1);
  expect(await waiting()).toBe(0);
});

it('puts a refused change aside with its reason and goes on with the next', async () => {
  await addLabel('مرفوض');
  await addLabel('مقبول');
  // Both saves go in one request and get one answer. Change 1 is the first save; the second is not
  // named in `refused` and so counts as accepted.
  server.upload.mockResolvedValueOnce({
    result: {
      status: 'success',
      refused: [{ client_change_ids: [1], code: 'forbidden', message: 'لا تملك الصلاحية.' }],
    },
  });
  await makeConnector().uploadData(database.powersync);
  expect(await waiting()).toBe(0);
  // The value is kept as JSON text, because completing the transaction removes the change from the
  // queue, and with it the only other record of what was to be sent.
  expect(await database.db.selectFrom('refused_changes').selectAll().execute()).toEqual([
    expect.objectContaining({ row_id: 'مرفوض', operation: 'insert', value: '{"label":"مرفوض"}', code: 'forbidden' }),
  ]);
});

it('names whose record was refused where the user may no longer know it from the server', async () => {
  const { db, powersync } = database;
  await db.insertInto('patient_profiles').values({ id: 'p', first_name: 'ليان', last_name: 'حدّاد' }).execute();
  await db.insertInto('patient_appointments').values({ id: 'a', patient_profile_id: 'p' }).execute();
  // The two inserts now count as uploaded, so the update below is the only change that waits. It
  // holds a note and no name.
  await powersync.execute('delete from ps_crud');
  await db.updateTable('patient_appointments').set({ notes: 'قلع' }).where('id', '=', 'a').execute();
  // The number is read when the request arrives, since the inserts before it had taken numbers and
  // it can't be assumed to be 1. The queue holds just this one row at that time.
  server.upload.mockImplementationOnce(async () => {
    const { id } = await powersync.get<{ id: number }>('select id from ps_crud');
    const message = 'لم يُقبل تعديل في «المواعيد»: لا تملك الصلاحية.';
    return { result: { status: 'success', refused: [{ client_change_ids: [id], code: 'forbidden', message }] } };
  });
  await makeConnector().uploadData(powersync);
  // The name in brackets comes from the patient to whom the appointment belongs: neither the
  // change nor the server's message contains it.
  expect(await createBuildRefusedChangesQuery()(db).execute()).toMatchObject([
    { message: 'لم يُقبل تعديل في «المواعيد» (ليان حدّاد): لا تملك الصلاحية.' },
  ]);
});

it('sends all that waits in one request, and names each record that was refused for the same reason', async () => {
  const { db, powersync } = database;
  for (const name of ['ليان', 'سامي', 'هدى']) {
    await db.insertInto('patient_profiles').values({ id: name, first_name: name }).execute();
    await db.insertInto('patient_appointments').values({ id: name, patient_profile_id: name }).execute();
  }
  await powersync.execute('delete from ps_crud');
  for (const id of ['ليان', 'سامي', 'هدى']) {
    await db.updateTable('patient_appointments').set({ notes: 'قلع' }).where('id', '=', id).execute();
  }
  const [first = 0] = (await powersync.getAll<{ id: number }>('select id from ps_crud')).map(({ id }) => id);
  const message = 'لم يُقبل تعديل في «المواعيد»: لا تملك الصلاحية.';
  // One reason for two transactions: of three updates with successive numbers, the first and the
  // third. `refusedOf` divides it, so that each transaction stores only its own change and the
  // second stores none.
  const refused = [{ client_change_ids: [first, first + 2], code: 'forbidden', message }];
  server.upload.mockResolvedValueOnce({ result: { status: 'success', refused } });
  await makeConnector().uploadData(powersync);
  expect(idsSent()).toEqual([[['ليان'], ['سامي'], ['هدى']]]);
  expect(await waiting()).toBe(0);
  const told = await createBuildRefusedChangesQuery()(db).execute();
  // Takes the name out of the brackets of each message. Two messages must come, although the
  // server gave a single reason, and the patient of the accepted update must not appear.
  expect(told.map(({ message: text }) => /\((.*)\)/.exec(`${text}`)?.[1]).sort()).toEqual(['ليان', 'هدى']);
});

it('sends dozens of saves at once, but a large one alone', async () => {
  // Each text has 600 letters besides its number, and it is both id and label, so a save measures
  // well over 1200.
  for (let index = 0; index < 100; index++) await addLabel(`${index} ${'وسم'.repeat(200)}`);
  await addLabels(2500);
  await addLabel('بعدها');
  await makeConnector().uploadData(database.powersync);
  // After 58 saves the room of 80,000 is used up. The other 42 leave some, but too little for the
  // import of 2500 rows, so they go without it. The import is then first in the queue, where no
  // limit applies; it uses up all the room, and the last label needs a fourth request.
  expect(requests().map(({ length }) => length)).toEqual([58, 42, 1, 1]);
  for (const [packed] of server.upload.mock.calls.slice(0, 2)) {
    // Measured unpacked and in bytes, of which an Arabic letter takes two. Only the requests that
    // hold several saves are checked, for a single large transaction may exceed this.
    expect(gunzipSync(packed).length).toBeLessThan(256 * 1024);
  }
});

it('sends what is saved while it reads the queue on its own', async () => {
  await addLabel('أ');
  // The original is kept and bound first, because the spy below takes its place on the same object
  // and still has to run the real query.
  const read = database.powersync.getAll.bind(database.powersync);
  // The second label is saved just before this query runs, in the middle of the upload. It must be
  // sent as a transaction of its own, neither skipped nor joined to the first.
  vi.spyOn(database.powersync, 'getAll').mockImplementationOnce(async (...query) => {
    await addLabel('ب');
    return read(...query) as never;
  });
  await makeConnector().uploadData(database.powersync);
  expect([sent(0), sent(1)].map((transaction) => transaction?.changes.map(({ id }) => id))).toEqual([['أ'], ['ب']]);
});

it('loses neither what comes next nor a refusal when another connection has sent the same', async () => {
  await addLabel('مرفوض');
  const refused = [{ client_change_ids: [1], code: 'forbidden', message: 'لا تملك الصلاحية.' }];
  const answer = { result: { status: 'success', refused } };
  let answerLate = () => {};
  // An answer that the test holds back, so that the first request stays on its way while a second
  // connector does all its work.
  const late = new Promise<typeof answer>((resolve) => {
    answerLate = () => resolve(answer);
  });
  server.upload.mockReturnValueOnce(late).mockResolvedValueOnce(answer);
  const slow = makeConnector().uploadData(database.powersync);
  await vi.waitFor(() => expect(server.upload).toHaveBeenCalledOnce());
  // Another instance, as another tab would have: the same one would only join the upload that is
  // already running. It sends the same change, stores the refusal and empties the queue.
  await makeConnector().uploadData(database.powersync);

  await addLabel('بعده');
  // From here on each request fails, so the new label can leave the queue only if the late answer
  // wrongly removes it.
  server.upload.mockRejectedValue(new Error('fetch failed'));
  answerLate();
  await expect(slow).rejects.toThrow();
  // The late answer belongs to a change that is already gone. The label saved since then still
  // waits, and the refusal, now told twice, is stored once.
  expect(await waiting()).toBe(1);
  expect(await database.db.selectFrom('refused_changes').select('row_id').execute()).toEqual([{ row_id: 'مرفوض' }]);
});

type Case = { user?: string | null; answer?: unknown; isOffline?: boolean };
// The number is how far `authFailureSignal$` must rise. It rises when there is no session or the
// server refuses it, but not for another user's session or while offline. In each case the upload
// must reject, or the engine would take the queue as dealt with.
it.each<[string, Case, number]>([
  ['nobody is signed in', { user: null }, 1],
  ['the session is another user’s', { user: 'omar' }, 0],
  ['the server refuses the session', { answer: refusal('UNAUTHORIZED') }, 1],
  ['the device works offline', { isOffline: true }, 0],
])('keeps the queue when %s', async (_, { user = 'rana', answer = accepted, isOffline = false }, signals) => {
  await addLabel('أ');
  session = user === null ? null : makeSession(user);
  if (answer instanceof Error) server.upload.mockRejectedValue(answer);
  isOfflineModeForced$.set(isOffline);
  // The signal is a counter that outlasts a test, so only its increase is compared.
  const before = authFailureSignal$.peek();
  await expect(makeConnector().uploadData(database.powersync)).rejects.toThrow();
  expect(await waiting()).toBe(1);
  expect(authFailureSignal$.peek() - before).toBe(signals);
});

it('uploads by the transactional procedure while its flag is on', async () => {
  isTransactional = true;
  server.uploadTransactional.mockResolvedValue({ result: accepted });
  await addLabel('أ');
  await makeConnector().uploadData(database.powersync);
  expect([server.upload.mock.calls.length, server.uploadTransactional.mock.calls.length]).toEqual([0, 1]);
});

// Each case gives the answer for the stream's credentials, the one for a banned member, the token
// expected and the rise of the failure signal. 'access' means the session's own access token,
// which is looked up in the test.
it.each([
  ['the stream’s own', { token: 'stream' }, null, 'stream', 0],
  ['the session’s where the server knows no other', refusal('NOT_FOUND'), null, 'access', 0],
  ['one that only tells of a ban', refusal('FORBIDDEN'), { token: 'banned' }, 'banned', 0],
  ['none for a session that was refused', refusal('UNAUTHORIZED'), null, undefined, 1],
  ['none when both are forbidden', refusal('FORBIDDEN'), null, undefined, 0],
])('opens the stream with a token: %s', async (_, answer, banned, token, signals) => {
  if (answer instanceof Error) server.credentials.mockRejectedValue(answer);
  else server.credentials.mockResolvedValue(answer);
  // Without a banned token the second procedure is forbidden as well, so a case that still yields
  // a token must have it from the first procedure or from the session.
  if (banned) server.bannedCredentials.mockResolvedValue(banned);
  else server.bannedCredentials.mockRejectedValue(refusal('FORBIDDEN'));
  const before = authFailureSignal$.peek();
  // A rejection becomes undefined, so that cases without a token are compared in the same way,
  // whether the connector throws or returns nothing.
  const credentials = await makeConnector()
    .fetchCredentials()
    .catch(() => undefined);
  expect(credentials?.token).toBe(token === 'access' ? session?.access_token : token);
  expect(authFailureSignal$.peek() - before).toBe(signals);
});

it('learns after the ban of a clinic which of its waiting changes were refused', async () => {
  const { powersync, db, insert } = database;
  const connector = makeConnector();
  const stop = connector.lateRefusals.follow(powersync);
  await insert('organizations', { id: 'o1', name: 'عيادة النور' });
  await vi.waitFor(async () => expect(await waiting()).toBe(1));
  // A change that merely waits is no reason to ask for late refusals. The question is asked only
  // after an upload has reported a banned clinic.
  expect(server.lateRefusals).not.toHaveBeenCalled();

  // The change counts as taken and leaves the queue, but `banned_clinics` announces that it may
  // still be refused.
  server.upload.mockResolvedValue({ result: { ...accepted, banned_clinics: ['o1'] } });
  await connector.uploadData(powersync);
  expect(await waiting()).toBe(0);
  const late = {
    number: 7,
    client_change_id: 1,
    table_name: 'patient_profiles',
    row_id: 'p1',
    operation: 'insert',
    value: '{"first_name":"ليان"}',
    code: 'forbidden',
    message: 'عضويتك في هذه العيادة معطّلة.',
  };
  // Nothing has been decided yet, and `isMoreExpected` keeps the connector waiting: the next
  // change of `banned_at` must make it ask again.
  server.lateRefusals.mockResolvedValueOnce({ refused: [], isMoreExpected: true });
  await powersync.execute("UPDATE organizations SET banned_at = '2026-01-01'");
  await vi.waitFor(() => expect(server.lateRefusals).toHaveBeenCalledOnce());
  // Set before the update, as the update is what triggers the question.
  server.lateRefusals.mockResolvedValueOnce({ refused: [late], isMoreExpected: false });
  await powersync.execute('UPDATE organizations SET banned_at = NULL');
  const told = () => createBuildRefusedChangesQuery()(db).execute();
  await vi.waitFor(async () => expect(await told()).toMatchObject([{ message: late.message }]));
  // The last answer expected no more, so this change to the same table leads to no third question.
  await powersync.execute("UPDATE organizations SET name = 'عيادة الأمل'");
  expect(server.lateRefusals).toHaveBeenCalledTimes(2);
  stop();
});

it('hears of a ban also from a server that was started again meanwhile', async () => {
  persistedUser$<string[]>('rana', 'serverStarts', []).set(['first']);
  // Built in three parts like a JWT, with the payload in the middle. Its `start` differs from the
  // remembered 'first', which is how a restart of the server shows.
  const token = `x.${btoa(JSON.stringify({ start: 'second', banned: true }))}.x`;
  server.credentials.mockRejectedValue(refusal('FORBIDDEN'));
  server.bannedCredentials.mockResolvedValue({ token });
  const connector = restoreServer(makeConnector(), database.powersync, 'rana');
  expect(await connector.fetchCredentials()).toMatchObject({ token });
});

it('gives lost rows back after those to which they refer, and leaves what is unsent to the queue', async () => {
  const { powersync, insert } = database;
  persistedUser$<string[]>('rana', 'serverStarts', []).set(['first']);
  server.credentials.mockResolvedValue({ token: `x.${btoa(JSON.stringify({ start: 'second' }))}.x` });
  server.findGap.mockResolvedValue(5);
  server.bringBack.mockResolvedValue([]);
  await powersync.execute("INSERT INTO ps_buckets (id, name, last_op) VALUES (1, 'clinic', 9)");
  await powersync.execute(
    `INSERT INTO ps_oplog (bucket, op_id, row_type, row_id, data, hash) VALUES
       (1, 5, 'chairs', 'known', '{}', 0), (1, 6, 'patient_appointments', 'visit', '{}', 0),
       (1, 7, 'treatments', 'crown', '{}', 0), (1, 8, 'patient_profiles', 'ليان', '{}', 0)`,
  );
  await insert('transactions', { id: 'paid' });
  await insert('treatments', { id: 'filling' });
  await insert('chairs', { id: 'known' });
  // Up to here, all was uploaded.
  await powersync.execute('DELETE FROM ps_crud');
  // Changes `filling`, whose insert was uploaded: a waiting update does not keep a row from being
  // given back. `unsent` below is different, since its insert itself still waits and the queue
  // will bring it.
  await powersync.execute("UPDATE treatments SET notes = 'لون A2'");
  await powersync.execute("UPDATE chairs SET name = 'كرسيّ النافذة'");
  await insert('labs', { id: 'unsent' });
  await restoreServer(makeConnector(), powersync, 'rana').fetchCredentials();
  const given = server.bringBack.mock.calls.flatMap(([{ rows }]) => rows.map(({ id }) => id));
  // Of the streamed rows, operations 6 to 8 are given back, but not `known` with 5, the number
  // from `findGap`. The patient goes first although it has the highest operation. `filling` and
  // `paid`, which had been uploaded but never came back in the stream, follow.
  expect(given).toEqual(['ليان', 'crown', 'visit', 'filling', 'paid']);
});

it('deletes again what the server has lost, save by save, but not what was refused or is here again', async () => {
  const { powersync } = database;
  for (const label of ['a', 'b', 'c', 'refused', 'restored']) await addLabel(label);
  const connector = makeConnector();
  await connector.uploadData(powersync);
  const remove = async (...labels: string[]) => {
    // Each call is one save: 'a' and 'b' are deleted in the same transaction and must later be
    // sent again together.
    await powersync.writeTransaction(async (tx) => {
      for (const label of labels) await tx.execute('DELETE FROM patient_profile_labels WHERE id = ?', [label]);
    });
    await connector.uploadData(powersync);
  };
  await remove('a', 'b');
  await remove('c');
  await remove('restored');
  // The five inserts take numbers 1 to 5, the deletions of 'a', 'b', 'c' and 'restored' 6 to 9, so
  // 10 is the deletion of 'refused'.
  const refused = { client_change_ids: [10], code: 'forbidden', message: 'لا' };
  server.upload.mockResolvedValue({ result: { ...accepted, refused: [refused] } });
  await remove('refused');
  await powersync.execute('DELETE FROM ps_updated_rows');
  // The stream has brought this row back after its deletion, so the deletion must not be repeated.
  await powersync.execute(
    "INSERT INTO ps_oplog (bucket, op_id, row_type, row_id, hash) VALUES (1, 5, 'patient_profile_labels', 'restored', 0)",
  );

  persistedUser$<string[]>('rana', 'serverStarts', []).set(['first']);
  server.credentials.mockResolvedValue({ token: `x.${btoa(JSON.stringify({ start: 'second' }))}.x` });
  server.findGap.mockResolvedValue(5);
  server.bringBack.mockResolvedValue([]);
  // The first answer names save 0 as one to send once more, and the empty one after it ends the
  // exchange.
  server.deleteAgain.mockResolvedValueOnce([0]).mockResolvedValue([]);
  server.copiedAt.mockRejectedValue(refusal('NOT_FOUND'));
  await restoreServer(connector, powersync, 'rana').fetchCredentials();
  const given = server.deleteAgain.mock.calls.map(([{ saves }]) => saves.map((save) => save.map((one) => one.row_id)));
  // The first call holds both saves, the second only save 0 with 'a' and 'b'. 'refused' and
  // 'restored' are in neither.
  expect(given).toEqual([[['a', 'b'], ['c']], [['a', 'b']]]);
});

const meetRestoredServer = () => {
  // Set anew on each call, so that a second call meets a restarted server again, even if the first
  // has already noted 'second'.
  persistedUser$<string[]>('rana', 'serverStarts', []).set(['first']);
  server.credentials.mockResolvedValue({ token: `x.${btoa(JSON.stringify({ start: 'second' }))}.x` });
  server.findGap.mockResolvedValue(5);
  server.bringBack.mockResolvedValue([]);
  server.copiedAt.mockResolvedValue(null);
  return restoreServer(makeConnector(), database.powersync, 'rana').fetchCredentials();
};

// The last entry tells whether the first attempt connects. A refusal of the deletions themselves
// would come again each time, so it must not block the connection; the other two errors can pass,
// so the attempt fails and is repeated.
it.each([
  ['connects though its deletions are refused', refusal('BAD_REQUEST'), true],
  ['tries again when the network goes while it sends its deletions', new TRPCClientError('Failed to fetch'), false],
  ['tries again when the server restarts meanwhile', refusal('FORBIDDEN'), false],
])('%s', async (_, error, connects) => {
  // Written directly as a deletion that was already sent, which spares the test an upload.
  await database.powersync.execute(
    "INSERT INTO sent_deletions (id, client_change_id, table_name, row_id, save) VALUES ('1', 1, 'chairs', 'a', 1)",
  );
  server.deleteAgain.mockRejectedValueOnce(error).mockResolvedValue([]);
  const outcome = () =>
    meetRestoredServer().then(
      () => true,
      () => false,
    );
  expect(await outcome()).toBe(connects);
  expect(await outcome()).toBe(true);
  // After a refusal the second meeting sends no deletions, which leaves one call. An attempt that
  // failed has to keep them, so they are sent a second time.
  expect(server.deleteAgain).toHaveBeenCalledTimes(connects ? 1 : 2);
});

it('goes on without the table of sent deletions, which a tab with an earlier build removes', async () => {
  const { powersync } = database;
  await powersync.updateSchema(new Schema(AppSchema.tables.filter(({ name }) => name !== 'sent_deletions')));
  await addLabel('a');
  await powersync.execute('DELETE FROM patient_profile_labels');
  await makeConnector().uploadData(powersync);
  // The insert and the deletion are both sent and leave the queue, although the deletion can't be
  // noted anywhere.
  expect([requests().flat().length, await waiting()]).toEqual([2, 0]);
  expect(await meetRestoredServer()).toBeDefined();
});
