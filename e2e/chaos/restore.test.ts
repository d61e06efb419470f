/*
 * Loses a server's data folder twice, puts the same old copy in its place each time, and checks
 * that the devices bring back what the copy lacks. Random work on payments goes on before, during
 * and after the copying, so the devices know more than the copy does. In both rounds the money
 * tables are read just before the loss, and must read the same once the working devices are back
 * and settled. The server, the copy and the devices are shared by both rounds, so the second
 * builds on what the first brought back.
 */
import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { afterEach, expect, it, vi } from 'vitest';
import type { Account } from '../../apps/server/src/auth/accounts.ts';
import { copyServer } from '../../apps/server/src/restore/copyServer.ts';
import { makeRandom } from '../../apps/server/src/sampleClinics/random.ts';
import { applyChanges, type RowChange } from '../../apps/server/src/sync/applyChange.ts';
import { startTestServer } from '../../apps/server/src/test/startTestServer.ts';
import { chooseSeeds } from './chooseSeeds';
import type { Device } from './makeDevice';
import { MONEY_TABLES, openMoneyClinic } from './openMoneyClinic';

const STEPS = 12;
/** With their amounts in two other currencies, and the payment itself, these are 1,201 rows. */
const PAID_TREATMENTS = 400;

/**
 * Closed in reverse, so the devices go before the server they talk to; `splice` empties the list
 * for the next seed.
 */
const closing: (() => unknown)[] = [];
afterEach(async () => {
  for (const close of closing.splice(0).reverse()) await close();
});

it.each(chooseSeeds([1]))('has all money again after it was lost twice (CHAOS_SEED=%i)', async (seed) => {
  const server = await startTestServer({ withoutRates: false });
  closing.push(server.stop);
  const roles = { rana: ['owner'], salma: ['admin'], noor: ['admin'], late: ['admin'], last: ['admin'] };
  const { clinic, devices, close, makeMoneyWork, stored, settle } = await openMoneyClinic(server, server.url, roles);
  closing.push(close);
  const { findMoneyGaps } = await import('./findMoneyGaps');
  const { deletePayment } = await import('../../apps/clinic/src/records/payments/payment/deletePayment');
  const disk = mkdtempSync(join(tmpdir(), 'copy-'));
  closing.push(() => rmSync(disk, { recursive: true }));
  const copy = join(disk, 'copy');

  const random = makeRandom(seed);
  const money = makeMoneyWork(random, clinic);
  const done: string[] = [];
  // `late` signs in after the copy was made and takes part in both losses; `last` stays offline
  // until all is over.
  const [late, last] = devices.slice(-2) as [Device, Device];
  const working = devices.slice(0, -2);
  for (const device of [late, last]) await device.disconnect();

  const work = async (among: readonly Device[], steps: number) => {
    for (let step = 0; step < steps; step++) {
      done.push(await (random.chance(0.3) ? money.inTheBooks : money.atTheDesk)(random.pick(among)));
      if (random.chance(0.2)) await pause(random.whole(0, 40));
    }
  };
  // `connect` isn't awaited, so changes made offline may still be on their way when this returns.
  // Whoever needs them on the server has to settle first.
  const workApart = async () => {
    const offline = working.filter(() => random.chance(0.4));
    for (const device of offline) await device.disconnect();
    await work(working, STEPS);
    for (const device of offline) device.connect();
  };
  /** Their session began after the copy. */
  const signIn = async ({ member }: Device) => {
    const { accounts } = server.services;
    const account = accounts.findAccount({ id: member.userId }) as Account;
    await member.auth.setSession(await accounts.startSession(account, 'password'));
  };
  /** The server converts amounts anew, and gives them other ids and times. */
  const read = () =>
    MONEY_TABLES.map((table) =>
      table === 'transaction_other_currency_amounts'
        ? server.services.rows
            .find(table, {})
            .map(({ transaction_id, currency, amount }) => `${transaction_id}: ${amount} ${currency}`)
            .sort()
        : stored(table).filter(({ id }) => id !== crown.id),
    );

  /** Adds rows that the random work leaves alone. */
  const add = (changes: readonly RowChange[]) => applyChanges(server.services, null, changes);
  const now = new Date().toISOString();
  const ofClinic = { organization_id: clinic.organizationId, created_at: now, updated_at: now };
  // `read` leaves this row out, because its notes are changed between the two readings; it is
  // checked by itself at the end of a round.
  const crown = { table: 'treatments', id: 'crown' } as const;
  const readCrown = () => server.services.rows.read(crown.table, crown.id);
  // Returns only when the server has the change. It sets nothing but the given column and the
  // time, so an amount from one device and a note from another can both last.
  const changeCrown = async (device: Device, news: { amount: number } | { notes: string }) => {
    const values = { ...news, updated_at: new Date().toISOString() };
    await device.db().updateTable(crown.table).set(values).where('id', '=', crown.id).execute();
    await vi.waitFor(() => expect(readCrown()).toMatchObject(news));
  };
  add([
    { table: 'patient_profiles', id: 'layan', row: ofClinic },
    { ...crown, row: { ...ofClinic, patient_profile_id: 'layan', amount: 50, currency: 'USD' } },
  ] as RowChange[]);

  await settle(working);
  for (let step = 0; step < 8; step++) await money.treat(random.pick(working));
  await workApart();
  const payout = {
    ...ofClinic,
    ...{ kind: 'paid_by_organization_to_organization_member', amount: 10, currency: 'USD', paid_at: now },
    ...{ payee_organization_association_id: clinic.doctorIds[0], payment_group_id: 'payout' },
  };
  const parts = Array.from({ length: PAID_TREATMENTS }, (_, index) => `payout ${index}`);
  // One group and 400 transactions are written here; two converted amounts for each make another
  // 800.
  add([
    { table: 'payment_groups', id: 'payout', row: { ...ofClinic, kind: 'member_payout' } },
    ...parts.map((id) => ({ table: 'transactions', id, row: payout })),
  ] as RowChange[]);
  await settle(working);
  // Awaited only after four steps of work, so that the server is written to while it is being
  // copied.
  const copying = copyServer(server.dataDir, copy);
  await work(working, 4);
  await copying;
  // The copy still has the whole payout, so after a loss the devices must have it deleted again,
  // not let it come back.
  await deletePayment(random.pick(working).db(), { paymentGroupId: 'payout', isCreditKnown: true });
  await signIn(late);
  late.connect();
  working.push(late);

  for (const loss of ['first', 'second']) {
    done.push(`— until the ${loss} loss`);
    await workApart();
    await settle(working);
    // One of them misses what comes last.
    const away = random.pick(working);
    await away.disconnect();
    const others = working.filter((device) => device !== away);
    await work(others, STEPS);
    await settle(others);
    const corrected = { amount: loss === 'first' ? 80 : 90 };
    await changeCrown(random.pick(others), corrected);
    await settle(others);
    const before = read();

    for (const device of others) await device.disconnect();
    // No device is connected while the folder is replaced; they meet the old state when they
    // return. The second loss also takes what the first round had restored.
    await server.pause();
    rmSync(server.dataDir, { recursive: true });
    cpSync(copy, server.dataDir, { recursive: true });
    await server.restart();
    const returning = working.toSorted(() => random.pick([-1, 1]));
    // Whoever missed the correction may come first, and change the same record.
    const first = loss === 'first' ? away : (returning[0] as Device);
    first.connect();
    await vi.waitFor(() => expect(first.isConnected()).toBe(true));
    // The copy has the crown at 50. In the first round `away` knows only that amount too, and
    // writes a note; the 80 has to come from the others, and the row must end with both.
    await changeCrown(first, { notes: loss });
    // By now, the server has all that this device had.
    if (loss === 'second') await first.signOut();
    for (const device of returning) {
      if (device !== first) device.connect();
      await pause(random.whole(0, 300));
      if (random.chance(0.15)) await server.restart();
    }
    if (loss === 'second') first.connect();
    await settle(working);
    expect(read(), done.join('\n')).toEqual(before);
    expect(readCrown()).toMatchObject({ ...corrected, notes: loss });
  }

  // This device saw neither loss, and must still arrive at the same sound books as the others.
  last.connect();
  await settle(devices);
  for (const device of devices) expect(await findMoneyGaps(device.db(), clinic.organizationId)).toEqual([]);
});
