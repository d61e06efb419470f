/*
 * Replays deletions that a restored server has lost and checks which rows go and which stay. No
 * backup is really restored: a test writes rows, takes the number of the last operation as `gap`,
 * and whatever is written after that counts as changed since the copy. The tests share one server
 * and clinic and keep apart by row id. Where `gap` is taken decides the outcome, so its place
 * among the calls matters.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, expect, it } from 'vitest';
import { makeDevice } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { bringBack } from './bringBack.ts';
import { deleteAgain } from './deleteAgain.ts';

const server = await startTestServer();
const { organizationId, members } = await server.makeClinic({ rana: ['owner'], huda: ['assistant'] });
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
    rows.write('patient_profiles', { id: 'layan', organization_id: organizationId, first_name: 'ليان' });
    rows.write('treatments', { ...price, id, patient_profile_id: 'layan' });
    // The note is a part of the treatment that no deletion below names; changing it must still
    // keep the treatment.
    rows.write('treatment_notes', { id, treatment_id: id, body: 'تاج' });
    const kind = 'paid_by_patient_to_organization';
    rows.write('transactions', { ...price, ...own, id, treatment_id: id, kind, paid_at: at });
  });
};
/**
 * SQLite keeps the highest number given out here, even when rows are deleted later. Without any
 * operation there would be no such row and the result would be NaN, so it is read after rows were
 * written.
 */
const lastOperation = () =>
  Number(store.sqlite.prepare("select seq from sqlite_sequence where name = 'sync_operations'").pluck().get());
/**
 * Starts far above the numbers of Rana's device, which has the same `clientDbId`. A number that
 * its queue already holds would make `deleteAgain` skip the deletion.
 */
let lastChange = 1000;
const deletion = (table_name: string, row_id: string) => ({ table_name, row_id, client_change_id: ++lastChange });
const left = (id: string) =>
  (['treatments', 'transactions'] as const).filter((table) => rows.read(table, id) !== undefined);

// The title of each case is also its row id, which keeps the cases apart.
it.each([
  ['deletes what is as it was in the copy', () => {}, []],
  [
    'leaves what somebody has changed since, and what was deleted with it',
    (id: string) => rows.write('transactions', { ...rows.read('transactions', id), id, amount: 60 }),
    ['treatments', 'transactions'],
  ],
  [
    'leaves what has a part that somebody has changed since',
    (id: string) => rows.write('treatment_notes', { id, treatment_id: id, body: 'تاج خزفي' }),
    ['treatments', 'transactions'],
  ],
  [
    'leaves what another device had after the copy, as it was',
    (id: string) => {
      const { id: _, ...value } = { ...rows.read('transactions', id) };
      const kept = { table_name: 'transactions', id, value };
      // The values are exactly those the server has. What must save the row is that a device
      // brought it back, not a difference in it.
      expect(bringBack(server.services, members.rana.userId, [kept])).toEqual([]);
    },
    ['treatments', 'transactions'],
  ],
])('%s', (id, change, expected) => {
  addPaid(id);
  // With a gap of 40, say, a change made afterwards is an operation above 40, so the row no longer
  // counts as it was in the copy.
  const gap = lastOperation();
  store.transaction(() => change(id));
  // One save goes whole or not at all: if only the payment has changed, the untouched treatment
  // stays too.
  const save = [deletion('transactions', id), deletion('treatments', id)];
  // Leaving rows alone is no refusal, so the result is empty in all cases and the device won't
  // send the save again.
  expect(deleteAgain(server.services, members.rana.userId, { clientDbId, gap, saves: [save] })).toEqual([]);
  expect(left(id)).toEqual(expected);
});

it('leaves what was added again after a deletion that the copy has', () => {
  addPaid('again');
  rana.send(['delete', 'transactions', 'again']);
  expect(left('again')).toEqual(['treatments']);
  addPaid('again');
  // Number 1 is that of the device's real deletion above, so the queue knows it. As `gap` is taken
  // after the second `addPaid`, the row itself looks unchanged, and only the known number keeps
  // it.
  const known = { ...deletion('transactions', 'again'), client_change_id: 1 };
  const sent = { clientDbId, gap: lastOperation(), saves: [[known]] };
  expect(deleteAgain(server.services, members.rana.userId, sent)).toEqual([]);
  expect(left('again')).toEqual(['treatments', 'transactions']);
});

it('deletes nothing for somebody who may not, and only for devices that know more than the server', async () => {
  addPaid('safe');
  const saves = [[deletion('transactions', 'safe')]];
  for (const { userId } of [members.huda, other.members.sami]) {
    // The result is the index of the refused save. A refusal rolls its transaction back, so the
    // same save can be tried for the next person.
    expect(deleteAgain(server.services, userId, { clientDbId, gap: lastOperation(), saves })).toEqual([0]);
  }
  // Rana may delete this row, so what is refused here is the device, not the person.
  const asked = members.rana.api.sync.deleteAgain.mutate({ clientDbId, saves });
  await expect(asked).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
  expect(left('safe')).toEqual(['treatments', 'transactions']);
});
