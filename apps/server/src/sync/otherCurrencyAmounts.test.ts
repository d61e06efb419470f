/*
 * Runs a real test server and checks how payments and treatment prices are kept in a clinic's
 * other currencies as devices write, correct and delete them. Writes go in through simulated
 * devices, through `applyChange`, or straight into `rows` where a state must exist without any
 * conversion. The amounts stored beside each payment are then read back and compared with figures
 * worked out from the rates set up here. One server, one clinic and its rates are shared, so the
 * tests depend on their order: a rate or a history entry made by one is still there for the next.
 */
import { randomUUID } from 'node:crypto';
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterAll, expect, it, vi } from 'vitest';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { applyChange, applyChanges } from './applyChange.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const { organizationId, members } = await server.makeClinic({ owner: ['owner'] });
const { rows, store } = server.services;
/**
 * Takes a function instead of the services themselves, so the device asks for them anew at each
 * use.
 */
const device = makeDevice(() => server.services, members.owner.userId);

/**
 * Buy and sell rate are equal, so the expected amounts don't depend on which of them a conversion
 * uses. Without an `organization_id` the rate holds for all clinics.
 */
const rate = (to: string, buy_rate: number, timestamp: string, organization_id: string | null = null) =>
  applyChange(server.services, null, {
    table: 'currency_rates',
    id: randomUUID(),
    row: {
      one_of_currency: 'USD',
      equals_x_of_currency: to,
      buy_rate,
      sell_rate: buy_rate,
      timestamp,
      organization_id,
    } as never,
  });
rate('SYP', 10_000, '2026-01-01T00:00:00.000Z');
rate('SYP', 13_000, '2026-02-01T00:00:00.000Z');
// Same moment as the general rate above but the clinic's own. The two differ so that results show
// which one was taken: 20 USD in March give 2620 with 13,100, but would give 2600 with 13,000.
rate('SYP', 13_100, '2026-02-01T00:00:00.000Z', organizationId);
rate('EUR', 0.8, '2026-01-01T00:00:00.000Z');
// GBP is enabled but has no rate at this point, so the exact comparisons below also show that a
// currency without a rate gets no row at all.
device.send([
  'insert',
  'organization_preferences',
  randomUUID(),
  { organization_id: organizationId, enabled_currencies: ['USD', 'SYP_adjusted2026', 'EUR', 'GBP'] },
]);

/**
 * Keyed by currency, so two rows in the same currency would collapse into one here. Tests that
 * must rule out duplicates count the rows themselves.
 */
const amountsOf = (transaction: string) =>
  Object.fromEntries(
    rows
      .find('transaction_other_currency_amounts', { transaction_id: transaction })
      .map((row) => [row.currency, row.amount]),
  );
/**
 * Falls between the first two SYP rates, while `march` comes after both, so moving a payment from
 * one to the other changes its SYP amount even if the sum stays the same.
 */
const january = '2026-01-15T09:00:00.000Z';
const march = '2026-03-01T09:00:00.000Z';
const money = { organization_id: organizationId, amount: 10, currency: 'USD', paid_at: january };

it("keeps a payment in the clinic's other currencies at the rate of its day", () => {
  const id = randomUUID();
  device.send(['insert', 'transactions', id, money]);
  // 10 USD at 10,000 are 100,000 SYP, and the adjusted currency counts a hundredth of that: 1000.
  // EUR is 10 × 0.8 = 8.
  expect(amountsOf(id)).toEqual({ SYP_adjusted2026: 1000, EUR: 8 });

  // A change that touches neither amount, currency nor day must leave the row exactly as it was,
  // `updated_at` included. Otherwise each edited note would send devices amounts they already
  // have.
  const [before] = rows.find('transaction_other_currency_amounts', { transaction_id: id, currency: 'EUR' });
  device.send(['update', 'transactions', id, { notes: 'a' }]);
  expect(rows.read('transaction_other_currency_amounts', before?.id ?? '')).toEqual(before);

  device.send(['update', 'transactions', id, { paid_at: march, amount: 20 }]);
  expect(amountsOf(id)).toEqual({ SYP_adjusted2026: 2620, EUR: 16 });
  // Read by the old id, which shows that the row was updated in place. Its time must be strictly
  // later even if both writes fall within the same millisecond, because devices go by the latest
  // update; the server then adds one millisecond to the previous time.
  const after = rows.read('transaction_other_currency_amounts', before?.id ?? '');
  expect(String(after?.updated_at) > String(before?.updated_at)).toBe(true);

  device.send(['update', 'transactions', id, { currency: 'EUR' }]);
  // 20 EUR / 0.8 = 25 USD. The EUR row goes because it is now the payment's own currency, and the
  // SYP row goes because there is no rate between EUR and SYP to renew it with.
  expect(amountsOf(id)).toEqual({ USD: 25 });
  device.send(['delete', 'transactions', id]);
  expect(amountsOf(id)).toEqual({});
  // This holds for the whole history only as long as no received amount has been entered. Later
  // tests do enter some, and those are recorded, so this check has to come before them.
  const tables = store.sqlite.prepare('select distinct table_name from audit_log').pluck().all();
  expect(tables).not.toContain('transaction_other_currency_amounts');
});

it('gives converted amounts ids that begin like their payment’s, and keeps those that have older ids', () => {
  const table = 'transaction_other_currency_amounts';
  // The first 13 characters of a UUID. Both payments get them, followed by a random rest, so their
  // converted amounts can be recognised by the same beginning.
  const place = '017f22e2-79b0';
  const [paid, restated] = [place + randomUUID().slice(13), place + randomUUID().slice(13)];
  const [patient, treatment] = [randomUUID(), randomUUID()];
  const inEuros = { amount: 8, currency: 'EUR', treatment_id: treatment };
  const payment = { ...money, ...inEuros, kind: 'paid_by_patient_to_organization' };
  device.send(
    ['insert', 'patient_profiles', patient, { organization_id: organizationId, first_name: 'ليان' }],
    ['insert', 'treatments', treatment, { patient_profile_id: patient, amount: 50, currency: 'EUR' }],
  );
  device.send(['insert', 'transactions', paid, money], ['insert', 'transactions', restated, payment]);
  const find = () => [paid, restated].flatMap((id) => rows.find(table, { transaction_id: id }));
  const placed = find();
  expect(placed.map(({ id, currency }) => [id.slice(0, place.length), currency]).sort()).toEqual([
    [place, 'EUR'],
    [place, 'SYP_adjusted2026'],
    [place, 'USD'],
  ]);

  // Swaps the rows for copies with random ids, as older data has them. Writing through `rows`
  // triggers no conversion, so the copies stay as they are until the payments change.
  store.transaction(() => {
    for (const row of placed) {
      rows.remove(table, row.id);
      rows.write(table, { ...row, id: randomUUID() });
    }
  });
  const known = find().map(({ id }) => id);
  const changes = { amount: 20, currency: 'USD' };
  // Renewal looks for an existing row by currency and derives a new id only if there is none. The
  // ids must therefore survive, even though they no longer begin like the payment's.
  device.send(['update', 'transactions', paid, changes], ['update', 'transactions', restated, changes]);
  expect(find().map(({ id }) => id)).toEqual(known);
  expect([amountsOf(paid), amountsOf(restated)]).toEqual([{ SYP_adjusted2026: 2000, EUR: 16 }, { USD: 20 }]);
});

it('never replaces money that was counted by a converted amount', () => {
  const id = randomUUID();
  // 9 differs on purpose from the 8 that a conversion would give, so an overwritten amount would
  // show.
  const received = { transaction_id: id, currency: 'EUR', amount: 9 };
  device.send(
    ['insert', 'transactions', id, { ...money, preferred_display_currency: 'EUR' }],
    ['insert', 'transaction_other_currency_amounts', randomUUID(), received],
  );
  expect(amountsOf(id)).toEqual({ SYP_adjusted2026: 1000, EUR: 9 });
  // Doubling the payment doubles the converted SYP amount, but the EUR stay at 9:
  // `preferred_display_currency` marks them as counted money, which renewal skips.
  device.send(['update', 'transactions', id, { amount: 20 }]);
  expect(amountsOf(id)).toEqual({ SYP_adjusted2026: 2000, EUR: 9 });

  // In a transfer, the currency of the other side counts as entered too. The 7 EUR on the outgoing
  // side are what arrived in the other wallet, so they must not become 8.
  const [group, from, to] = [randomUUID(), randomUUID(), randomUUID()];
  device.send(
    ['insert', 'transactions', from, { ...money, kind: 'transferred_out_of_wallet', transfer_group_id: group }],
    [
      'insert',
      'transactions',
      to,
      { ...money, kind: 'transferred_into_wallet', transfer_group_id: group, currency: 'EUR', amount: 7 },
    ],
    [
      'insert',
      'transaction_other_currency_amounts',
      randomUUID(),
      { transaction_id: from, currency: 'EUR', amount: 7 },
    ],
  );
  expect(amountsOf(from)).toEqual({ SYP_adjusted2026: 1000, EUR: 7 });
});

it('ignores what devices send of converted amounts, and records only received ones in the history', () => {
  const [id, received] = [randomUUID(), randomUUID()];
  const inEuros = { transaction_id: id, currency: 'EUR', amount: 9 };
  const payment = { ...money, kind: 'paid_by_patient_to_organization', preferred_display_currency: 'EUR' };
  device.send(['insert', 'transactions', id, payment]);
  device.send(['insert', 'transaction_other_currency_amounts', received, inEuros]);
  const amounts = { SYP_adjusted2026: 1000, EUR: 9 };
  expect(amountsOf(id)).toEqual(amounts);

  // Counts the history entries about amounts in this table. Comparing counts before and after
  // makes the check independent of what earlier tests recorded.
  const told = () =>
    store.sqlite
      .prepare("select count(*) from audit_log where table_name = 'transaction_other_currency_amounts'")
      .pluck()
      .get() as number;
  const before = told();
  const inPounds = { transaction_id: id, currency: 'SYP_adjusted2026' };
  const [converted] = rows.find('transaction_other_currency_amounts', inPounds);
  // Changing, doubling and deleting a converted amount, and lastly turning a received row into one
  // in a converted currency. That last one would let a device decide a converted amount by way of
  // a row it may edit.
  const attempts: Write[] = [
    ['update', 'transaction_other_currency_amounts', converted?.id ?? '', { amount: 1 }],
    ['insert', 'transaction_other_currency_amounts', randomUUID(), { ...inPounds, amount: 1 }],
    ['delete', 'transaction_other_currency_amounts', converted?.id ?? ''],
    ['update', 'transaction_other_currency_amounts', received, { currency: 'SYP_adjusted2026', amount: 1 }],
  ];
  for (const attempt of attempts) {
    // Ignored is not refused: the device gets an empty result, as for a change that was accepted,
    // while the stored amounts stay as they were.
    expect(device.send(attempt)).toEqual([]);
    expect(amountsOf(id)).toEqual(amounts);
  }
  expect(told()).toBe(before);

  device.send(['update', 'transaction_other_currency_amounts', received, { amount: 8 }]);
  expect(amountsOf(id)).toEqual({ ...amounts, EUR: 8 });
  expect(told()).toBe(before + 1);
  // Received in the payment's own currency after all: what was entered in another gives way.
  device.send(['update', 'transactions', id, { preferred_display_currency: null, paid_at: march }]);
  expect(amountsOf(id)).toEqual({ SYP_adjusted2026: 1310, EUR: 8 });
  // The 8 EUR above prove little, since the received amount was 8 as well and 10 × 0.8 gives the
  // same. Only at 20 USD does 16 show that the row is converted again.
  device.send(['update', 'transactions', id, { amount: 20 }]);
  expect(amountsOf(id)).toEqual({ SYP_adjusted2026: 2620, EUR: 16 });
});

it('takes a corrected price or payment together with what its device has converted meanwhile', () => {
  const [patient, treatment, payment] = [randomUUID(), randomUUID(), randomUUID()];
  device.send(['insert', 'patient_profiles', patient, { organization_id: organizationId, first_name: 'ليان' }]);
  device.send(['insert', 'treatments', treatment, { patient_profile_id: patient, amount: 50, currency: 'USD' }]);
  device.send(['insert', 'transactions', payment, money]);
  for (const [table, amounts, of, id] of [
    ['treatments', 'treatment_other_currency_amounts', 'treatment_id', treatment],
    ['transactions', 'transaction_other_currency_amounts', 'transaction_id', payment],
  ] as const) {
    // Returns all EUR rows, so the one-element lists expected below also rule out a second row
    // beside the renewed one.
    const find = () => rows.find(amounts, { [of]: id, currency: 'EUR' });
    const [euros] = find();
    expect(
      device.send(['update', table, id, { amount: 5 }], ['update', amounts, euros?.id ?? '', { amount: 1 }]),
    ).toEqual([]);
    // 5 × 0.8 = 4: the new price is taken, while the 1 that the device sent for the converted
    // amount has no effect.
    expect([rows.read(table, id)?.amount, find().map(({ amount }) => amount)]).toEqual([5, [4]]);
    // A device that has no rate removes its converted amount along with the correction. The server
    // does have one, so the row must remain, at 10 × 0.8 = 8.
    const withoutRate: Write[] = [
      ['update', table, id, { amount: 10 }],
      ['delete', amounts, euros?.id ?? ''],
    ];
    expect(device.send(...withoutRate)).toEqual([]);
    expect([rows.read(table, id)?.amount, find().map(({ amount }) => amount)]).toEqual([10, [8]]);
  }
});

it('takes a correction whose device has converted anew what is no longer there, unless that was counted money', () => {
  const amounts = 'transaction_other_currency_amounts';
  const payment = randomUUID();
  device.send(['insert', 'transactions', payment, money]);
  const [converted] = rows.find(amounts, { transaction_id: payment, currency: 'EUR' });
  // Keeps sending the id of the row that was converted at first, as a device does that has not yet
  // heard of its replacement.
  const correctOffline = (amount: number) =>
    device.send(
      ['update', 'transactions', payment, { amount, currency: 'USD' }],
      ['update', amounts, converted?.id ?? '', { amount: 1, currency: 'EUR' }],
    );
  // Meanwhile, a colleague's device has replaced it by what the patient gave: euros.
  device.send(
    ['update', 'transactions', payment, { preferred_display_currency: 'EUR' }],
    ['delete', amounts, converted?.id ?? ''],
    ['insert', amounts, randomUUID(), { transaction_id: payment, currency: 'EUR', amount: 9 }],
  );
  // Both changes come back and the payment stays at 10. Taking the new amount alone would leave it
  // beside 9 counted euros that the device knew nothing of.
  expect(correctOffline(20)).toHaveLength(2);
  expect([rows.read('transactions', payment)?.amount, amountsOf(payment).EUR]).toEqual([10, 9]);

  // Dollars after all: the euros are only converted again, but in another row.
  device.send(['update', 'transactions', payment, { preferred_display_currency: null }]);
  // The same stale id does no harm now, because EUR is a converted amount again: the correction is
  // taken and the server works out 30 × 0.8 = 24 itself.
  expect(correctOffline(30)).toEqual([]);
  expect([rows.read('transactions', payment)?.amount, amountsOf(payment).EUR]).toEqual([30, 24]);
});

it('converts older payments into a currency that the clinic adds', () => {
  const [id, preferences] = [
    randomUUID(),
    rows.find('organization_preferences', { organization_id: organizationId })[0],
  ];
  device.send(['insert', 'transactions', id, money]);
  // Comes after the payment, so nothing could have been converted into SAR when the payment was
  // entered. The rate also serves the last test.
  rate('SAR', 4, '2026-01-01T00:00:00.000Z');
  device.send(
    ['update', 'transactions', id, { notes: 'a' }],
    ['update', 'organization_preferences', preferences?.id ?? '', { enabled_currencies: ['USD', 'SAR'] }],
  );
  // The payment is written together with the preferences, but a changed note alone does not renew
  // it. It must therefore still count among the older ones: 10 × 4 = 40. Other amounts may remain,
  // as adding a currency touches only the added ones.
  expect(amountsOf(id)).toMatchObject({ SAR: 40 });
});

it('leaves nothing to be converted later of a large clinic whose payments come together with its currencies', async () => {
  const { organizationId: organization_id } = await server.makeClinic({ owner: ['owner'] });
  // 1100 payments in three added currencies make 3300 amounts, above the 2000 that are added at
  // once. If new payments were counted as older ones, the work would be put off.
  const ids = Array.from({ length: 1100 }, () => randomUUID());
  // Work that is put off gets noted in the database through `store.replace`, so a spy on it shows
  // whether that happened.
  const noted = vi.spyOn(store, 'replace');
  const enabled_currencies = '["USD","SYP_adjusted2026","EUR"]';
  applyChanges(server.services, null, [
    { table: 'organization_preferences', id: randomUUID(), row: { organization_id, enabled_currencies } as never },
    ...ids.map((id) => ({ table: 'transactions' as const, id, row: { ...money, organization_id } as never })),
  ]);
  expect(noted).not.toHaveBeenCalled();
  noted.mockRestore();
  expect(ids.filter((id) => amountsOf(id).EUR !== 8)).toEqual([]);
});

it.each([
  ['SY', { SYP_adjusted2026: 1000 }],
  // Its devices offer all currencies.
  ['TR', {}],
])('works with the currencies of %s until the clinic names its own', async (country, expected) => {
  const clinic = await server.makeClinic({ owner: ['owner'] });
  const clinicDevice = makeDevice(() => server.services, clinic.members.owner.userId);
  const { organizationId } = clinic;
  // Sets the country directly on the stored row, before the first payment, since currencies are
  // chosen when a payment is converted.
  rows.write('organizations', { ...rows.read('organizations', organizationId), country } as StoredRow<'organizations'>);
  const id = randomUUID();
  clinicDevice.send(['insert', 'transactions', id, { ...money, organization_id: organizationId }]);
  expect(amountsOf(id)).toEqual(expected);

  const before = rows.find('transaction_other_currency_amounts', { transaction_id: id });
  const named = { organization_id: organizationId, enabled_currencies: ['USD', 'SYP_adjusted2026', 'EUR'] };
  clinicDevice.send(['insert', 'organization_preferences', randomUUID(), named]);
  expect(amountsOf(id)).toEqual({ SYP_adjusted2026: 1000, EUR: 8 });
  // No device gets anew what it has.
  expect(rows.find('transaction_other_currency_amounts', { transaction_id: id })).toEqual(
    expect.arrayContaining(before),
  );
});

it('lets others save while thousands of older payments are converted, and goes on after a restart', async () => {
  const clinic = await server.makeClinic({ owner: ['owner'] });
  const own = makeDevice(() => server.services, clinic.members.owner.userId);
  const ids = Array.from({ length: 1100 }, () => randomUUID());
  // Written past the sync code, so these payments have no converted amounts yet, like those
  // entered before a currency was added.
  for (const id of ids) {
    server.services.rows.write('transactions', { ...money, id, organization_id: clinic.organizationId } as never);
  }
  // Goes through `server.services` on each call instead of the `rows` taken at the top, because it
  // is used on both sides of the restart.
  const countOf = (currency: string) =>
    ids.filter(
      (id) =>
        server.services.rows.find('transaction_other_currency_amounts', { transaction_id: id, currency }).length === 1,
    ).length;
  const preferences = randomUUID();
  const named = { organization_id: clinic.organizationId, enabled_currencies: ['USD', 'SYP_adjusted2026', 'EUR'] };
  expect(own.send(['insert', 'organization_preferences', preferences, named])).toEqual([]);
  const seen = new Set<number>();
  // Stops at a quarter, 275 of 1100, so that plenty is left to do when the next currency and the
  // restart come. Each `setImmediate` gives the server a turn between two counts.
  while (countOf('EUR') < ids.length / 4) {
    await new Promise((resolve) => setImmediate(resolve));
    seen.add(countOf('EUR'));
  }
  // Several different counts on the way show that the work is done in steps. Done in one go, it
  // would jump from 0 to 1100.
  expect(seen.size).toBeGreaterThan(2);
  // Another one is added meanwhile.
  own.send(['update', 'organization_preferences', preferences, { enabled_currencies: ['USD', 'EUR', 'SAR', 'GBP'] }]);
  await server.restart();
  // EUR was in work and SAR was waiting behind it, so both reach 1100 only if the list of added
  // currencies outlives the restart. GBP has no rate and is left out of the check.
  await vi.waitFor(() => expect([countOf('EUR'), countOf('SAR')]).toEqual([1100, 1100]), 20_000);
});
