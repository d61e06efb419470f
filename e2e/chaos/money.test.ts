import { randomUUID } from 'node:crypto';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { afterEach, expect, it, vi } from 'vitest';
import { makeRandom } from '../../apps/server/src/sampleClinics/random.ts';
import { applyChange } from '../../apps/server/src/sync/applyChange.ts';
import { startTestServer } from '../../apps/server/src/test/startTestServer.ts';
import { chooseSeeds } from './chooseSeeds';
import { makeTroubles } from './makeTroubles';
import { openBadLine } from './openBadLine';
import { openDevices } from './openDevices';

const ROUNDS = 4;
const STEPS = 16;

const MONEY_TABLES: readonly TableName[] = [
  'treatments',
  'transactions',
  'transaction_other_currency_amounts',
  'payment_groups',
  'lab_work_items',
  'wallets',
];

/** The only refusal to expect: a colleague has changed or deleted the same thing meanwhile. */
const EXPECTED_REFUSAL = /في هذه الأثناء/;

const closing: (() => Promise<unknown>)[] = [];
afterEach(async () => {
  for (const close of closing.splice(0).reverse()) await close();
});

/** Two people who may do everything, behind one line that breaks. */
const openClinic = async () => {
  const server = await startTestServer({ withoutRates: false });
  closing.push(server.stop);
  const line = await openBadLine(Number(new URL(server.url).port));
  closing.push(line.close);
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'], salma: ['admin'] });
  const { devices, close } = await openDevices(line.url, [members.rana, members.salma]);
  closing.push(close);
  const addRow = <T extends TableName>(table: T, row: Partial<StoredRow<T>>): string => {
    const id = randomUUID();
    const clinic = { organization_id: organizationId, created_at: new Date().toISOString() };
    applyChange(server.services, null, { table, id, row: { ...clinic, ...row } as Partial<StoredRow<T>> });
    return id;
  };
  const { CURRENCIES, makeMoneyWork } = await import('./makeMoneyWork');
  addRow('organization_preferences', { enabled_currencies: JSON.stringify(CURRENCIES) });
  const clinic = {
    organizationId,
    patientIds: ['ليان', 'كريم'].map((first_name) => addRow('patient_profiles', { first_name })),
    labIds: ['النور', 'الشام'].map((name) => addRow('labs', { name })),
    doctorIds: [members.rana.memberId, members.salma.memberId],
  };
  for (const currency of ['USD', 'EUR'] as const) addRow('wallets', { name: currency, currency });
  return { server, line, clinic, devices, makeMoneyWork };
};

it.each(chooseSeeds([1]))(
  'shows sums that match the payments after broken lines and clashing work (CHAOS_SEED=%i)',
  async (seed) => {
    const { server, line, clinic, devices, makeMoneyWork } = await openClinic();
    const { countCash, findMoneyGaps, findWalletGapsNow } = await import('./findMoneyGaps');
    const random = makeRandom(seed);
    const work = makeMoneyWork(random, clinic);
    const done: string[] = [];

    /** Devices get no payment group whose transactions are all deleted. */
    const isForDevices = (table: TableName, id: string) =>
      table !== 'payment_groups' || server.services.rows.find('transactions', { payment_group_id: id }).length > 0;
    const settle = () =>
      vi.waitFor(
        async () => {
          // All uploads come first: what a device sends only now has not reached the others.
          for (const device of devices) {
            expect(await device.all('select id from ps_crud'), `${device.name} has sent everything`).toEqual([]);
          }
          for (const device of devices) {
            // Rows that are listed here still are as the device wrote them, not as the stream brings them.
            const underWay = await device.all('select * from ps_updated_rows');
            expect(underWay, `${device.name} has heard of all that it sent`).toEqual([]);
            for (const table of MONEY_TABLES) {
              const stored = (server.services.rows.find(table, {}) as { id: string }[])
                .filter(({ id }) => isForDevices(table, id))
                .sort((a, b) => (a.id < b.id ? -1 : 1));
              expect(await device.all(`select * from ${table} order by id`), `${table} on ${device.name}`).toEqual(
                stored,
              );
            }
          }
        },
        { interval: 50 },
      );
    const troubles = [line.cut, ...makeTroubles({ random, line, server, devices })];

    await settle();
    for (let step = 0; step < 8; step++) await work.treat(random.pick(devices));
    for (let round = 0; round < ROUNDS; round++) {
      await settle();
      const isInTheBooks = round % 2 === 1;
      const before = await countCash((devices[0] as (typeof devices)[number]).db(), clinic.organizationId);
      // Either the devices are offline for the whole round, or the line comes and goes.
      const isApart = random.chance(0.5);
      if (isApart) line.cut();
      for (let step = 0; step < STEPS; step++) {
        const device = random.pick(devices);
        done.push(await (isInTheBooks ? work.inTheBooks : work.atTheDesk)(device));
        // The wallets add up at any time, not only once everything is synced.
        const gaps = step % 4 === 0 ? await findWalletGapsNow(device.db(), clinic.organizationId) : [];
        expect(gaps, done.join('\n')).toEqual([]);
        if (random.chance(0.15)) await random.pick(troubles)();
        if (!isApart && random.chance(0.2)) line.mend();
      }
      line.mend();
      await settle();
      for (const device of devices) {
        expect(await findMoneyGaps(device.db(), clinic.organizationId), done.join('\n')).toEqual([]);
        const refused = await device.all<{ message: string }>('select message from refused_changes');
        expect(refused.filter(({ message }) => !EXPECTED_REFUSAL.test(message))).toEqual([]);
      }
      const after = await countCash((devices[0] as (typeof devices)[number]).db(), clinic.organizationId);
      if (isInTheBooks) expect(after, done.join('\n')).toEqual(before);
    }
  },
);
