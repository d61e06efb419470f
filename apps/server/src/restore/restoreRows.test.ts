/*
 * Brings rows back through `restoreRows`, and in one test deletions through `restoreDeletions`,
 * and compares the refused indexes and the stored rows with what is expected. An empty list means
 * that nothing was refused, not that something was written: an outdated row gives it too. All
 * tests share one server, one clinic and its store, so each uses row ids of its own. Most write
 * what the copy has directly with `rows.write`, then send a device's state with a chosen
 * `updated_at`, as the outcome often hangs on which of the two is later.
 */
import { afterAll, expect, it } from 'vitest';
import { appointmentChanges } from '../reminders/appointmentChanges.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { restoreDeletions } from './restoreDeletions.ts';
import { type KeptRow, restoreRows } from './restoreRows.ts';

const server = await startTestServer();
/**
 * Three levels of rights within one clinic, and with Sami an owner who has none here.
 */
const clinic = await server.makeClinic({ rana: ['owner'], salma: ['admin'], huda: ['assistant'] });
const other = await server.makeClinic({ sami: ['owner'] });
afterAll(() => server.stop());

const { rows, store } = server.services;
const { organizationId } = clinic;
const { rana, salma, huda } = clinic.members;
const at = (hour: number) => `2026-03-01T0${hour}:00:00.000Z`;
const patient = { organization_id: organizationId, first_name: 'ليان' };
const money = { amount: 45, currency: 'USD', paid_at: at(1) } as const;

// Columns: the name, which is also the row's id, what the copy has, what the device sends, and
// what must be stored then. In the second case the device sends no `note` at all, and the stored
// one becomes null: a field left out of a later state counts as emptied.
it.each([
  ['a row that is gone', undefined, { updated_at: at(2) }, { first_name: 'ليان' }],
  ['a later state, with what was emptied', { note: 'قديم', updated_at: at(1) }, { updated_at: at(2) }, { note: null }],
  [
    "a later state, but for the server's own values",
    { updated_at: at(1) },
    { note: 'جديد', reminders_opted_out_at: at(2), updated_at: at(2) },
    { note: 'جديد', reminders_opted_out_at: null },
  ],
  ['nothing older', { note: 'جديد', updated_at: at(3) }, { note: 'قديم', updated_at: at(2) }, { note: 'جديد' }],
])('brings back %s', (id, stored, kept, expected) => {
  if (stored) store.transaction(() => rows.write('patient_profiles', { ...patient, ...stored, id }));
  const row = { table_name: 'patient_profiles', id, value: { ...patient, ...kept } };
  expect(restoreRows(server.services, rana.userId, [row])).toEqual([]);
  expect(rows.read('patient_profiles', id)).toMatchObject(expected);
});

it('takes what arrived after the copy, though it had been written before what the copy has', () => {
  store.transaction(() =>
    rows.write('patient_profiles', { ...patient, id: 'offline', note: 'أول', updated_at: at(3) }),
  );
  // The newest operation so far, which includes the write above, stands for the end of the copy.
  // What is written from here on has a higher number.
  const gap = store.sqlite.prepare<[], number>('select max(id) from sync_operations').pluck().get();
  const bring = (note: string, hour: number) => {
    const kept = { table_name: 'patient_profiles', id: 'offline', value: { ...patient, note, updated_at: at(hour) } };
    expect(restoreRows(server.services, rana.userId, [kept], gap)).toEqual([]);
    return rows.read('patient_profiles', 'offline')?.note;
  };
  // Hour 2 is taken although the stored row says hour 3, because that row was last written within
  // the copy. The row has then been written after the gap, so the times decide again, and hour 1
  // loses to hour 2.
  expect([bring('ثانٍ', 2), bring('أقدم', 1)]).toEqual(['ثانٍ', 'ثانٍ']);
});

it('records all rows as one entry of the history', () => {
  const kept = ['x', 'y', 'z'].map((id) => ({ table_name: 'patient_profiles', id, value: patient }));
  restoreRows(server.services, rana.userId, kept);
  const writes = store.sqlite.prepare(
    "select count(*) as entries from audit_log where metadata ->> '$.snapshot.id' in ('x', 'y', 'z') group by batch_id",
  );
  // One group of three means one shared `batch_id`. Three separate batches would give three groups
  // with one entry each.
  expect(writes.all()).toEqual([{ entries: 3 }]);
});

it('tells no patient again of a visit that was moved before the server was lost', () => {
  store.transaction(() => rows.write('patient_profiles', { ...patient, id: 'visitor' }));
  // The year 2999 keeps the visit in the future whenever the test runs. `visit(1, …)` starts at
  // 11:00 and `visit(2, …)` at 12:00, so the returned state does move it.
  const visit = (hour: number, updated_at: string) => ({
    patient_profile_id: 'visitor',
    starts_at: `2999-03-01T${10 + hour}:00:00.000Z`,
    created_at: at(1),
    updated_at,
  });
  store.transaction(() => rows.write('patient_appointments', { ...visit(1, at(1)), id: 'visit' } as never));
  const kept = { table_name: 'patient_appointments', id: 'visit', value: visit(2, at(2)) };
  expect(restoreRows(server.services, rana.userId, [kept])).toEqual([]);
  expect(rows.read('patient_appointments', 'visit')?.starts_at).toBe(kept.value.starts_at);
  // The new start is stored, yet no change is noted for this patient, from which a message could
  // follow.
  expect(appointmentChanges(store).of('visit', 'visitor')).toBeUndefined();
});

it('takes a price from a device that knows it, and lets no device without it empty it', () => {
  store.transaction(() => rows.write('patient_profiles', { ...patient, id: 'p' }));
  // A null amount stands for a device that doesn't know the price.
  const treatment = (amount: number | null, hour: number) => ({
    table_name: 'treatments',
    id: 't',
    value: { patient_profile_id: 'p', amount, updated_at: at(hour) },
  });
  const read = () => rows.read('treatments', 't')?.amount;
  restoreRows(server.services, rana.userId, [treatment(null, 1)]);
  // Has the same hour as the state before, so the price is filled in without being newer.
  restoreRows(server.services, rana.userId, [treatment(50, 1)]);
  expect(read()).toBe(50);
  // This one is later, and would empty the price if null were taken as a value like others.
  restoreRows(server.services, rana.userId, [treatment(null, 2)]);
  expect(read()).toBe(50);
});

// Columns: the name, the sender, the author whom the row names, and the author who is stored. In
// the last case the row itself is still taken, and just its author is dropped.
it.each([
  ['keeps a colleague as the author, when the sender manages permissions', rana, huda.memberId, huda.memberId],
  ['keeps the sender as the author', huda, huda.memberId, huda.memberId],
  ['keeps no colleague as the author, when anybody else sends it', huda, rana.memberId, null],
])('%s', (id, { userId }, created_by_organization_member_id, expected) => {
  const task = { organization_id: organizationId, created_by_organization_member_id };
  expect(restoreRows(server.services, userId, [{ table_name: 'todos', id, value: task }])).toEqual([]);
  expect(rows.read('todos', id)?.created_by_organization_member_id).toBe(expected);
});

it('completes the author of a payment once a device comes that is believed, even with an older state', () => {
  const row = (table_name: string, id: string, hour: number, value: KeptRow['value']) => ({
    table_name,
    id,
    value: { organization_id: organizationId, created_by_member_id: huda.memberId, updated_at: at(hour), ...value },
  });
  const rowsAt = (hour: number) => [
    row('payment_groups', 'payment', hour, {}),
    row('transactions', 'part', hour, { ...money, kind: 'added_to_organization_capital', payment_group_id: 'payment' }),
  ];
  // Index 0 is reported although the payment group is stored, as the next check shows: it was
  // taken without its author. Being reported here means that it isn't complete yet.
  expect(restoreRows(server.services, salma.userId, rowsAt(2))).toEqual([0]);
  expect(rows.read('payment_groups', 'payment')?.created_by_member_id).toBeNull();
  // Hour 1 is older than the stored hour 2. The author is completed all the same, since there was
  // none to overwrite.
  expect(restoreRows(server.services, rana.userId, rowsAt(1))).toEqual([]);
  expect(rows.read('payment_groups', 'payment')?.created_by_member_id).toBe(huda.memberId);
  expect(rows.read('transactions', 'part')?.created_by_member_id).toBe(huda.memberId);
});

/** A correction deletes the amount that was counted, and adds another one. */
it.each([
  ['the device that corrected it', ['new', 'deletion']],
  ['a colleague first', ['new', 'deletion', 'old']],
  ['a device that missed it first', ['old', 'new', 'deletion']],
  ['a device that missed it last', ['deletion', 'new', 'old']],
])('counts a corrected payment in another currency once, when it comes from %s', (id, arrivals) => {
  const payment = { organization_id: organizationId, kind: 'added_to_organization_capital' };
  const received = { ...money, preferred_display_currency: 'EUR', updated_at: at(1) };
  store.transaction(() => rows.write('transactions', { ...payment, ...received, id } as never));
  // The id contains the case's name, so the four cases don't meet in the shared store.
  const amountOf = (name: string, amount: number, hour: number) => ({
    table_name: 'transaction_other_currency_amounts',
    id: `${id} ${name}`,
    value: { transaction_id: id, currency: 'EUR', amount, created_at: at(hour), updated_at: at(hour) },
  });
  // The steps are kept by name, so that each case can play them in its own order.
  const steps: Record<string, () => unknown> = {
    old: () => restoreRows(server.services, rana.userId, [amountOf('old', 40, 1)]),
    new: () => restoreRows(server.services, rana.userId, [amountOf('new', 50, 2)]),
    // The deletion was sent at hour 3, after the old amount of hour 1. If that row isn't there
    // yet, `restoreDeletions` notes the claim instead, and the amount must not count when it
    // arrives afterwards. `clientDbId: id` gives each case a queue of its own, so that change 1 of
    // one isn't mistaken for change 1 of another.
    deletion: () => {
      const { table_name, id: row_id } = amountOf('old', 40, 1);
      const saves = [[{ table_name, row_id, client_change_id: 1, sent_at: at(3) }]];
      return restoreDeletions(server.services, rana.userId, { clientDbId: id, gap: 0, saves });
    },
  };
  // A misspelt step gives undefined, which fails here too.
  for (const name of arrivals) expect(steps[name]?.()).toEqual([]);
  const found = rows.find('transaction_other_currency_amounts', { transaction_id: id, currency: 'EUR' });
  expect(found.map(({ amount }) => amount)).toEqual([50]);
});

it('gives nobody a right that they do not have', () => {
  const chair = { table_name: 'chairs', id: 'c', value: { organization_id: organizationId, name: 'الكرسي ١' } };
  const unknown = { table_name: 'no_such_table', id: 'x', value: {} };
  for (const { userId } of [huda, other.members.sami]) {
    // Only the chair is reported. The row of a table that doesn't exist is passed over without a
    // refusal, so a device isn't told to keep it.
    expect(restoreRows(server.services, userId, [chair, unknown])).toEqual([0]);
  }
  expect(rows.read('chairs', 'c')).toBeUndefined();
});

it('takes a transfer between wallets only whole, in whatever order its rows come', () => {
  const leg = (id: string, kind: string) => ({
    table_name: 'transactions',
    id,
    value: {
      organization_id: organizationId,
      kind,
      amount: 5,
      currency: 'USD',
      paid_at: at(1),
      transfer_group_id: 'transfer',
      updated_at: at(1),
    },
  });
  const [out, into] = [leg('out', 'transferred_out_of_wallet'), leg('in', 'transferred_into_wallet')];
  const send = (...kept: KeptRow[]) => restoreRows(server.services, rana.userId, kept);
  // Hides the shared `patient` within this test. It is an unrelated row that separates the two
  // legs in the list below.
  const patient = { table_name: 'patient_profiles', id: 'between', value: { organization_id: organizationId } };
  expect([send(out), send(into)]).toEqual([[0], [0]]);
  // A leg that names no group is refused as well, so half a transfer can't get in by leaving the
  // group out.
  expect(send({ ...out, value: { ...out.value, transfer_group_id: null } })).toEqual([0]);
  expect(send(into, patient, out)).toEqual([]);
  expect(rows.find('transactions', { transfer_group_id: 'transfer' })).toHaveLength(2);
});

it('keeps a corrected deposit as it is, however many devices bring it back', () => {
  store.transaction(() => rows.write('patient_profiles', { ...patient, id: 'payer' }));
  const deposit = (amount: number, hour: number) => ({
    table_name: 'transactions',
    id: 'deposit',
    value: {
      organization_id: organizationId,
      patient_profile_id: 'payer',
      kind: 'paid_by_patient_as_credit',
      amount,
      currency: 'USD',
      paid_at: at(1),
      updated_at: at(hour),
    },
  });
  // The correction from 30 to 25 arrives twice with the same time. The repeat must neither be
  // refused nor change the amount.
  for (const kept of [deposit(30, 1), deposit(25, 2), deposit(25, 2)]) {
    expect(restoreRows(server.services, rana.userId, [kept])).toEqual([]);
  }
  expect(rows.read('transactions', 'deposit')?.amount).toBe(25);
});

it('takes back what belongs to a treatment only with that, in whatever order the rows come', () => {
  store.transaction(() => {
    // The patient and the lab are there from the start, so that only the treatment and the wallet
    // can hold anything up.
    rows.write('patient_profiles', { ...patient, id: 'owing' });
    rows.write('labs', { organization_id: organizationId, name: 'مخبر النور', id: 'lab' });
  });
  const row = (table_name: string, id: string, value: KeptRow['value']): KeptRow => ({
    table_name,
    id,
    value: { ...value, updated_at: at(1) },
  });
  const price = { amount: 40, currency: 'USD' };
  const payment = row('transactions', 'paid', {
    ...price,
    organization_id: organizationId,
    patient_profile_id: 'owing',
    treatment_id: 'owed',
    wallet_id: 'safe',
    kind: 'paid_by_patient_to_organization',
    paid_at: at(1),
  });
  const work = row('lab_work_items', 'crown', { ...price, lab_id: 'lab', treatment_id: 'owed', name: 'تاج' });
  const treatment = row('treatments', 'owed', { ...price, patient_profile_id: 'owing' });
  const wallet = row('wallets', 'safe', { organization_id: organizationId, name: 'الخزنة' });
  const send = (...kept: KeptRow[]) => restoreRows(server.services, rana.userId, kept);
  // Only the treatment, last in the list, is taken. The payment and the lab work come before it
  // and are refused for now.
  expect(send(payment, work, treatment)).toEqual([0, 1]);
  // The treatment is stored by now, so the lab work is taken. The payment also names the wallet,
  // which comes after it here, and has to be sent once more.
  expect(send(payment, work, wallet)).toEqual([0]);
  expect(send(payment)).toEqual([]);
  // Compares whole values: the payment must still name its treatment and wallet, and not have come
  // in without them.
  expect(rows.read('transactions', 'paid')).toMatchObject(payment.value);
  expect(rows.read('lab_work_items', 'crown')).toMatchObject(work.value);
});

it('brings back all days of a week that was saved by a clock far ahead', () => {
  // Both days bear the same time, far ahead of the server's clock, which must not lead to a
  // refusal.
  const hours = { organization_id: organizationId, starts_at: '09:00:00', updated_at: '2999-01-01T00:00:00.000Z' };
  const table_name = 'organization_work_schedules';
  const week = ['monday', 'tuesday'].map((day) => ({ table_name, id: day, value: { ...hours, day_of_week: day } }));
  expect(restoreRows(server.services, rana.userId, week)).toEqual([]);
  // Two rows show that the second day didn't replace the first.
  expect(rows.find(table_name, { organization_id: organizationId })).toHaveLength(2);
});

it('takes nothing from a device that knows no more than the server', async () => {
  const { sync } = huda.api;
  // Neither the invented start nor the huge operation number is known to the server, so it finds
  // no gap.
  expect(await sync.findGap.query({ starts: ['made-up'], lastOperation: 10 ** 9 })).toBeNull();
  // The list is empty, so it is the call itself that is forbidden, not a row in it.
  await expect(sync.bringBack.mutate({ rows: [] })).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
});
