/*
 * Builds the store over a fake server in memory and follows rows both ways: which list input a
 * live query turns into, and what an optimistic write shows before and after the upload is
 * answered. `make` wires the store to recording stubs, and `open` adds a live query of the alerts
 * and waits until it has loaded, so that tests can compare `levels()` between steps. The last
 * tests check the refusal of another store's collections, and the row schemas on their own. Query
 * clients gather in one shared list, which is emptied after each test.
 */
import { createLiveQueryCollection, eq } from '@tanstack/db';
import { QueryClient } from '@tanstack/react-query';
import { afterEach, expect, it, vi } from 'vitest';
import { createSuperadminDb } from './createSuperadminDb.ts';
import { loadSubsetToListInput } from './loadSubsetToListInput.ts';
import type { SuperadminListInput, SuperadminMutationBatch, SuperadminUploadAnswer } from './messages.ts';
import type { SystemAlert } from './tables.ts';
import { alertTranslationsInitializer, organizationsMutator, systemAlerts, systemAlertsInitializer } from './tables.ts';
import { createSuperadminAction, createSuperadminTransaction } from './transactions.ts';

/**
 * Months count from 0 in `Date.UTC`, so 11 is December and `day(1)` is its first midnight in UTC.
 */
const day = (date: number) => new Date(Date.UTC(2026, 11, date));
const alert = (change: Partial<SystemAlert> = {}): SystemAlert => ({
  id: crypto.randomUUID(),
  level: 'info',
  audience: 'all',
  dismissibility: 'dismissable',
  expires_at: null,
  created_at: day(1),
  updated_at: day(1),
  ...change,
});

const clients: QueryClient[] = [];
afterEach(() => {
  for (const client of clients.splice(0)) client.clear();
});

/** The store over a server that has these alerts. */
const make = (rows: object[] = [], answer?: (batch: SuperadminMutationBatch) => SuperadminUploadAnswer) => {
  // Without this, a list request that fails would be repeated with pauses, and a test that expects
  // the rejection would have to sit through them.
  const queryClient = new QueryClient({ defaultOptions: { queries: { retry: false } } });
  clients.push(queryClient);
  const asked: SuperadminListInput[] = [];
  // An `answer` that throws makes this async function reject, which is how a test plays a refusing
  // server. Without `answer`, no rows come back.
  const upload = vi.fn(async (batch: SuperadminMutationBatch) => answer?.(batch) ?? { results: {} });
  const empty = async () => ({ data: [] });
  const db = createSuperadminDb({
    queryClient,
    listSystemAlerts: async (input) => {
      asked.push(input);
      return { data: rows as SystemAlert[] };
    },
    listAlertTranslations: empty,
    listOrganizations: empty,
    listUserMemberships: empty,
    upload,
  });
  return { db, asked, upload };
};

/** The store with a live query of all alerts. */
const open = async (...server: Parameters<typeof make>) => {
  const made = make(...server);
  const alerts = createLiveQueryCollection((query) => query.from({ alert: made.db.collections.systemAlerts }));
  await alerts.preload();
  return { ...made, levels: () => alerts.toArray.map(({ level }) => level).sort() };
};

it('asks the server for the newest rows first, unless the query has an order of its own', async () => {
  const { asked } = await open([alert()]);
  expect(asked).toEqual([
    {
      orderBy: [
        { field: 'updated_at', direction: 'desc' },
        { field: 'id', direction: 'desc' },
      ],
    },
  ]);
  // A second store, so `later.asked` holds its own requests alone. The query's ascending order has
  // to reach the server in place of the default one.
  const { db, ...later } = make();
  const warnings = createLiveQueryCollection((query) =>
    query
      .from({ alert: db.collections.systemAlerts })
      .where((row) => eq(row.alert.level, 'warn'))
      .orderBy((row) => row.alert.created_at, 'asc')
      .limit(25),
  );
  await warnings.preload();
  expect(later.asked.at(-1)).toMatchObject({
    where: [{ field: 'level', op: 'eq', value: 'warn' }],
    orderBy: [{ field: 'created_at', direction: 'asc' }],
  });
});

it('asks for no more and no less than the store does, also where that is nothing', () => {
  // A limit of 0 is falsy but must still be passed on: if it were dropped, the request would have
  // no limit at all.
  expect(loadSubsetToListInput({ limit: 0, offset: 0 })).toEqual({ limit: 0, offset: 0 });
  expect(loadSubsetToListInput()).toEqual({});
});

it('takes no row of a page with a bad one', async () => {
  const reported = vi.spyOn(console, 'error').mockImplementation(() => {});
  await expect(open([alert(), { ...alert(), level: 'warning' }])).rejects.toThrow(
    '[@quorvelane/superadmin-db superadmin.systemAlerts] collection item validation failed: ',
  );
  reported.mockRestore();
});

it('shows a new row at once, as the server has it after that, and nothing of what it refuses', async () => {
  const { db, upload, levels } = await open([alert({ level: 'info' })], ({ mutations }) => {
    // The fake server refuses by the size of the batch: one insert passes, two in one call don't.
    // What passes comes back with the level `error`, so the stored row can be told from the
    // optimistic `warn`.
    if (mutations.length > 1) throw new Error('refused');
    return { results: { system_alerts: mutations.map(({ data }) => ({ ...alert(), ...data, level: 'error' })) } };
  });
  const one = db.collections.systemAlerts.insert(alert({ level: 'warn' }));
  expect(levels()).toEqual(['info', 'warn']);
  await one.isPersisted.promise;
  expect(levels()).toEqual(['error', 'info']);

  const refused = db.collections.systemAlerts.insert([alert(), alert()]);
  await expect(refused.isPersisted.promise).rejects.toThrow('refused');
  const invalid = db.collections.systemAlerts.insert([alert(), { ...alert(), id: 'no uuid' }]);
  await expect(invalid.isPersisted.promise).rejects.toThrow('] insert validation failed: ');
  // The first insert and the refused pair make two calls. The pair with the bad id failed
  // validation before it got to `upload`.
  expect(upload).toHaveBeenCalledTimes(2);
  expect(levels()).toEqual(['error', 'info']);
});

it('sends what is written to several tables as one batch, and never shows again what it deleted', async () => {
  const old = alert({ level: 'error' });
  // The answer repeats the row that is deleted below, and names a table the store doesn't have.
  // The deleted row must be filtered out, and the unknown table skipped.
  const { db, upload, levels } = await open([old], () => ({ results: { system_alerts: [old], rumours: [old] } }));
  const fresh = alert({ level: 'warn' });
  const text = { id: crypto.randomUUID(), alert_id: fresh.id, locale: 'ar_SY', message: 'صيانة' } as const;
  await createSuperadminAction(db, () => {
    db.collections.systemAlerts.insert(fresh);
    db.collections.alertTranslations.insert({ ...text, created_at: day(2), updated_at: day(2) });
  });
  expect(upload.mock.calls[0]?.[0].mutations).toEqual([
    { table: 'system_alerts', operation: 'insert', data: fresh },
    { table: 'alert_translations', operation: 'insert', data: expect.objectContaining(text) },
  ]);

  await createSuperadminAction(db, () => void db.collections.systemAlerts.delete(old.id), {
    metadata: { why: 'over' },
  });
  expect(upload.mock.lastCall?.[0]).toEqual({
    mutations: [{ table: 'system_alerts', operation: 'delete', key: old.id }],
    metadata: { why: 'over' },
  });
  expect(levels()).not.toContain('error');
});

it("refuses to send another store's rows", async () => {
  const [one, other] = [await open(), await open()];
  // With `autoCommit` off, `mutate` just gathers the insert, and the error arises in `commit`,
  // where the test can await it.
  const transaction = createSuperadminTransaction(one.db, { autoCommit: false });
  transaction.mutate(() => void other.db.collections.systemAlerts.insert(alert()));
  await expect(transaction.commit()).rejects.toThrow('not registered with the superadmin db');
  expect(one.upload).not.toHaveBeenCalled();
});

// A schema, a row and whether it fits: an expiry given as text fails, an alert may start empty, a
// translation needs a message but takes an empty one, and an update may clear `city` but not a
// boolean.
it.each([
  [systemAlerts, { ...alert(), expires_at: '2026-12-01' }, false],
  [systemAlertsInitializer, {}, true],
  [alertTranslationsInitializer, { alert_id: crypto.randomUUID(), locale: 'ar_SY' }, false],
  [alertTranslationsInitializer, { alert_id: crypto.randomUUID(), locale: 'ar', message: '' }, false],
  [alertTranslationsInitializer, { alert_id: crypto.randomUUID(), locale: 'ar_SY', message: '' }, true],
  [organizationsMutator, { show_public_treatment_types: null }, false],
  [organizationsMutator, { city: null }, true],
])('judges a row by its schema: %#', (schema, row, isRight) => {
  expect(schema.safeParse(row).success).toBe(isRight);
});
