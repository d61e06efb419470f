/*
 * Checks how deletions that a restored server has lost are done again when devices report them,
 * and when they are left undone. Most tests add a paid treatment, take the last operation as the
 * end of the copy, make changes after it, and then send deletions or return rows in various
 * orders. All tests share one server and one clinic, so each uses ids of its own. The last ones go
 * through the API, with amounts large enough to show whether the work is divided without tearing a
 * save apart.
 */
import { createHmac, randomUUID } from 'node:crypto';
import { afterAll, expect, it } from 'vitest';
import { makeDevice } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { restoreDeletions, restoreDeletionsInSteps } from './restoreDeletions.ts';
import { type KeptRow, restoreRows } from './restoreRows.ts';
import { streamKeyOf } from './serverStarts.ts';

const server = await startTestServer();
const { organizationId, members } = await server.makeClinic({ rana: ['owner'], salma: ['admin'], huda: ['assistant'] });
const other = await server.makeClinic({ sami: ['owner'] });
afterAll(() => server.stop());

const { rows, store } = server.services;
const clientDbId = randomUUID();
const rana = makeDevice(() => server.services, members.rana.userId, clientDbId);
const at = '2026-03-01T09:00:00.000Z';

/** A treatment that was paid, as the copy has it; both rows have this id. */
const addPaid = (id: string) => {
  const own = { organization_id: organizationId, patient_profile_id: 'layan' };
  const price = { amount: 50, currency: 'USD', updated_at: at };
  store.transaction(() => {
    // Written again by each call: rows.write accepts a row that is already there.
    rows.write('patient_profiles', { id: 'layan', organization_id: organizationId, first_name: 'ليان' });
    rows.write('treatments', { ...price, id, patient_profile_id: 'layan' });
    rows.write('treatment_notes', { id, treatment_id: id, body: 'تاج' });
    const kind = 'paid_by_patient_to_organization';
    rows.write('transactions', { ...price, ...own, id, treatment_id: id, kind, paid_at: at });
  });
};
/**
 * The highest id given out so far, which SQLite keeps even if the operations themselves are
 * deleted.
 */
const lastOperation = () =>
  Number(store.sqlite.prepare("select seq from sqlite_sequence where name = 'sync_operations'").pluck().get());
/**
 * Each deletion gets a number of its own from 1001 on, well above those of the changes that the
 * tests send as usual.
 */
let lastChange = 1000;
const deletion = (table_name: string, row_id: string) => ({
  table_name,
  row_id,
  client_change_id: ++lastChange,
  sent_at: '2026-03-01T10:00:00.000Z',
});
const left = (id: string) =>
  (['treatments', 'transactions'] as const).filter((table) => rows.read(table, id) !== undefined);

/**
 * An hour after the deletions were sent: a returned row with this time outlives them, one of 9:00
 * or 9:30 doesn't.
 */
const later = '2026-03-01T11:00:00.000Z';
/**
 * Has to be called while the payment is still there, since it starts from the stored row.
 */
const kept = (id: string, more: object = {}) => {
  const { id: _, ...value } = { ...rows.read('transactions', id), ...more };
  return { table_name: 'transactions', id, value };
};
const returnIt = (row: KeptRow) => restoreRows(server.services, members.rana.userId, [row]);

it.each([
  ['deletes what is as it was in the copy', () => {}, []],
  [
    'leaves what somebody has changed since, and what was deleted with it',
    (id: string) => rows.write('transactions', { ...rows.read('transactions', id), id, amount: 60, updated_at: later }),
    ['treatments', 'transactions'],
  ],
  [
    'leaves what has a part that somebody has changed since',
    (id: string) => rows.write('treatment_notes', { id, treatment_id: id, body: 'تاج خزفي', updated_at: later }),
    ['treatments', 'transactions'],
  ],
  [
    'leaves what another device has changed after the deletion',
    (id: string) => returnIt(kept(id, { amount: 60, updated_at: later })),
    ['treatments', 'transactions'],
  ],
  [
    'deletes what another device returns that had missed the deletion',
    (id: string) => returnIt(kept(id, { amount: 60, updated_at: '2026-03-01T09:30:00.000Z' })),
    [],
  ],
])('%s', (id, change, expected) => {
  addPaid(id);
  const gap = lastOperation();
  // After the gap was read, so that the change counts as made since the copy.
  store.transaction(() => change(id));
  // The payment comes first, since a treatment can't go while its payment is there. Both are one
  // save, so a change to either, or to the note of the treatment, keeps both.
  const save = [deletion('transactions', id), deletion('treatments', id)];
  // Empty also where the rows are left: the save is settled then, not refused.
  expect(restoreDeletions(server.services, members.rana.userId, { clientDbId, gap, saves: [save] })).toEqual([]);
  expect(left(id)).toEqual(expected);
});

it('deletes also what devices return later that had missed a deletion, however many there are', () => {
  addPaid('late');
  // Both states are taken before the payment is removed. The stale one is of 9:00, the edited one
  // of 11:00, and the deletion of 10:00 lies between them.
  const stale = kept('late');
  const edited = kept('late', { amount: 60, updated_at: later });
  const gap = lastOperation();
  const deleteIt = (userId: string) =>
    restoreDeletions(server.services, userId, { clientDbId, gap, saves: [[deletion('transactions', 'late')]] });
  // The copy is older than the payment.
  store.transaction(() => rows.remove('transactions', 'late'));
  // Sami belongs to another clinic, so his word counts for nothing and the payment comes back. The
  // removal just before doesn't prevent that either: it stands for a row that the copy lacks.
  deleteIt(other.members.sami.userId);
  expect([returnIt(stale), left('late')]).toEqual([[], ['treatments', 'transactions']]);
  store.transaction(() => rows.remove('transactions', 'late'));
  deleteIt(members.rana.userId);
  // Twice, since the deletion has to be remembered after it has turned away the first device.
  for (let device = 0; device < 2; device++) expect([returnIt(stale), left('late')]).toEqual([[], ['treatments']]);
  // Changed at 11:00, after the deletion of 10:00, so that no longer applies.
  returnIt(edited);
  expect(left('late')).toEqual(['treatments', 'transactions']);
});

it('lets no device return what was deleted once the server was back', () => {
  addPaid('doubled');
  const stale = kept('doubled');
  // Sent as a usual change, so the server itself sees the deletion and needs no claim of a device.
  rana.send(['delete', 'transactions', 'doubled']);
  expect([returnIt(stale), left('doubled')]).toEqual([[], ['treatments']]);
});

it('leaves what was added again after a deletion that the copy has', () => {
  addPaid('again');
  rana.send(['delete', 'transactions', 'again']);
  expect(left('again')).toEqual(['treatments']);
  addPaid('again');
  // Number 1 of this device is one that the server has already had, so it isn't done again. By its
  // time and operation alone, the payment would be deleted: it is of 9:00 and lies within the gap.
  const known = { ...deletion('transactions', 'again'), client_change_id: 1 };
  const sent = { clientDbId, gap: lastOperation(), saves: [[known]] };
  expect(restoreDeletions(server.services, members.rana.userId, sent)).toEqual([]);
  expect(left('again')).toEqual(['treatments', 'transactions']);
});

it('deletes what a colleague had to make free first, whoever comes back first', async () => {
  addPaid('freed');
  const gap = lastOperation();
  const treatment = { clientDbId, gap, saves: [[deletion('treatments', 'freed')]] };
  // Not done, as the payment still hangs on the treatment, but remembered.
  expect(restoreDeletions(server.services, members.rana.userId, treatment)).toEqual([0]);
  const payment = { clientDbId: randomUUID(), gap, saves: [[deletion('transactions', 'freed')]] };
  const { signal } = new AbortController();
  // From another person and another device. Once the payment is gone, the waiting deletion of the
  // treatment is done too, so nothing is left.
  expect(await restoreDeletionsInSteps(server.services, members.salma.userId, payment, signal)).toEqual([]);
  expect(left('freed')).toEqual([]);
});

/** Each save of hours deletes the former week, and adds another one. */
it.each([
  ['whoever saved them', ['new', 'deletion'], 'new'],
  ['a colleague, then whoever saved them', ['new', 'new', 'deletion'], 'new'],
  ['whoever saved them, after others were saved here', ['later', 'new', 'deletion'], 'later'],
])('has the hours that were saved last, as a whole, when they come from %s', (_, arrivals, expected) => {
  const table = 'organization_work_schedules';
  const own = { organization_id: organizationId };
  const weekOf = (name: string, time: string) =>
    ['monday', 'tuesday'].map((day_of_week) => ({
      table_name: table,
      id: `${name} ${day_of_week}`,
      value: { ...own, day_of_week, starts_at: '09:00:00', ends_at: '17:00:00', created_at: time, updated_at: time },
    }));
  const saveHere = (name: string, time: string) =>
    store.transaction(() => {
      for (const { id } of rows.find(table, own)) rows.remove(table, id);
      for (const { id, value } of weekOf(name, time)) rows.write(table, { ...value, id } as never);
    });
  // By a clock that is ahead.
  saveHere('former', '2026-03-01T10:30:00.000Z');
  const gap = lastOperation();
  const steps: Record<string, () => unknown> = {
    later: () => saveHere('later', later),
    new: () => restoreRows(server.services, members.rana.userId, weekOf('new', '2026-03-01T10:00:00.000Z'), gap),
    deletion: () => {
      // Only the ids of the former week are used; its time plays no part here.
      const save = weekOf('former', at).map(({ id }) => deletion(table, id));
      return restoreDeletions(server.services, members.rana.userId, { clientDbId, gap, saves: [save] });
    },
  };
  for (const name of arrivals) steps[name]?.();
  // Exactly one week may be left. Two weeks at once, or none, would mean that the deletion and the
  // new rows were judged apart.
  expect(rows.find(table, own).map(({ id }) => id)).toEqual([`${expected} monday`, `${expected} tuesday`]);
});

it('deletes nothing for somebody who may not, and only for devices that know more than the server', async () => {
  addPaid('safe');
  const saves = [[deletion('transactions', 'safe')]];
  // Huda is in the clinic but only an assistant; Sami is an owner, but elsewhere.
  for (const { userId } of [members.huda, other.members.sami]) {
    expect(restoreDeletions(server.services, userId, { clientDbId, gap: lastOperation(), saves })).toEqual([0]);
  }
  const asked = members.rana.api.sync.deleteAgain.mutate({ clientDbId, saves });
  // Rana may delete the payment, as the tests above show. What is missing is a device that has
  // shown it knows a lost run.
  await expect(asked).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
  expect(left('safe')).toEqual(['treatments', 'transactions']);
});

/** Rana's device, which knows a lost run of the server. */
const witness = async () => {
  // Signed with the server's own key, so the server can recognise a run of which it has no record.
  const lost = `lost.${createHmac('sha256', streamKeyOf(store)).update('lost').digest('base64url')}`;
  const { sync } = members.rana.api;
  // Has to come before deleteAgain and bringBack, which are meant for devices that know more than
  // the server.
  await sync.findGap.query({ starts: [lost], lastOperation: lastOperation() });
  return sync;
};

it.each([
  ['deletes', () => {}, 0],
  [
    'leaves, since somebody has changed a part of it,',
    (id: string) => rows.write('transactions', { ...rows.read('transactions', id), id, amount: 60, updated_at: later }),
    1201,
  ],
])('%s what was deleted together, however much it was', async (name, change, expected) => {
  const ids = Array.from({ length: 1201 }, (_, index) => `${name} ${index}`);
  const money = { organization_id: organizationId, amount: 1, currency: 'USD', paid_at: at, updated_at: at } as const;
  store.transaction(() => {
    for (const id of ids) rows.write('transactions', { ...money, id, kind: 'added_to_organization_capital' });
  });
  const sync = await witness();
  // Only the last of 1201 rows is changed. Work that deleted the first ones before it came to this
  // one would leave fewer than 1201.
  store.transaction(() => change(ids.at(-1) ?? ''));
  const saves = [ids.map((id) => deletion('transactions', id))];
  expect(await sync.deleteAgain.mutate({ clientDbId, saves })).toEqual([]);
  expect(ids.filter((id) => rows.read('transactions', id))).toHaveLength(expected);
});

it.each([
  [
    'deletions',
    async () => {
      // None of these rows exist. Nothing to delete is no refusal, so the answer is still empty.
      const save = Array.from({ length: 30_000 }, (_, index) => deletion('transactions', `made up ${index}`));
      return (await witness()).deleteAgain.mutate({ clientDbId, saves: [[deletion('payment_groups', 'x'), ...save]] });
    },
  ],
  [
    'rows',
    async () => {
      const value = { organization_id: organizationId, first_name: 'ليان', updated_at: at };
      const made = Array.from({ length: 1000 }, (_, index) => ({
        table_name: 'patient_profiles',
        id: `${index}`,
        value,
      }));
      return (await witness()).bringBack.mutate({ rows: made });
    },
  ],
])('holds up nobody for long, however many %s a device sends at once', async (_, send) => {
  const began = performance.now();
  let last = began;
  let longest = 0;
  // Fires as often as the event loop lets it, so the longest pause between two calls is how long
  // the server was held up.
  const watch = setInterval(() => {
    longest = Math.max(longest, performance.now() - last);
    last = performance.now();
  });
  expect(await send()).toEqual([]);
  clearInterval(watch);
  // Measured against the whole duration, so that a slow machine doesn't matter: work done in one
  // go would take up nearly all of it.
  expect(longest).toBeLessThan((performance.now() - began) / 2);
});
